import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { createParagraphStylesPlugin } from "../../schema/base/paragraphStyles";
import { paragraphFormattingToAttrs } from "./paragraphToNode";
import { resolverOf } from "./styleResolver";

/** Lets the commands of an editor know the styles of its document. */
export function paragraphStylesPlugin(styles: StyleDefinitions) {
  const resolver = resolverOf(styles);
  return createParagraphStylesPlugin({
    attrsOf(styleId) {
      const formatting = styleId ? { styleId } : undefined;
      const empty = { type: "paragraph", content: [], formatting } as const;
      const { markChange, sectionBreakType, sectionProperties, ...attrs } =
        paragraphFormattingToAttrs(empty, resolver);
      const { _originalFormatting, _origins, ...ofStyle } = attrs;
      return ofStyle;
    },
    nextOf(styleId) {
      const style = styleId ? resolver.getStyle(styleId) : resolver.getDefaultParagraphStyle();
      return style?.next && resolver.hasStyle(style.next) ? style.next : undefined;
    },
  });
}
