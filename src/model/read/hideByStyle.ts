import { isRun, type ParagraphContent } from "../paragraph";
import type { StyleMap } from "./parseStyles";

/** The ids of the styles that hide their text; undefined when none does. */
export function findHidingStyles(styles: StyleMap | undefined): ReadonlySet<string> | undefined {
  const hiding = [...(styles?.values() ?? [])].filter(({ rPr }) => rPr?.hidden);
  return hiding.length > 0 ? new Set(hiding.map(({ styleId }) => styleId)) : undefined;
}

/** Lets every run that its style hides say so itself, since that is where hidden text is looked for. */
export function hideByStyle(
  content: readonly ParagraphContent[],
  hidingStyles: ReadonlySet<string>,
  paragraphStyleId = "",
): readonly ParagraphContent[] {
  const isInHidingParagraph = hidingStyles.has(paragraphStyleId);
  const hide = <Item extends ParagraphContent>(item: Item): Item => {
    if (isRun(item)) {
      const { hidden, styleId = "" } = item.formatting ?? {};
      return (hidden ?? (isInHidingParagraph || hidingStyles.has(styleId)))
        ? { ...item, formatting: { ...item.formatting, hidden: true } }
        : item;
    }
    if ("content" in item) return { ...item, content: item.content.map(hide) };
    return "children" in item ? { ...item, children: item.children.map(hide) } : item;
  };
  return content.map(hide);
}
