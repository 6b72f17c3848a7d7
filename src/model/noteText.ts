import type { Endnote, Footnote } from "./document";
import type { ParagraphContent, Run } from "./paragraph";

/** The text of a note as it stands at the foot of the page, a line for each paragraph. */
export const getFootnoteText = (note: Footnote | Endnote): string =>
  note.content
    .map((paragraph) => paragraph.content.flatMap(shownRuns).map(textOfRun).join(""))
    .join("\n");

/** Citations stand in fields and links, revised words in insertions: the reader sees them all. */
export function shownRuns(item: ParagraphContent): readonly Run[] {
  switch (item.type) {
    case "run":
      return [item];
    case "hyperlink":
      return item.children.filter((child) => child.type === "run");
    case "simpleField":
      return item.content;
    case "complexField":
      return item.fieldResult;
    case "inlineSdt":
    case "insertion":
    case "moveTo":
      return item.content.flatMap(shownRuns);
    default:
      return [];
  }
}

const textOfRun = (run: Run) =>
  run.content.map((item) => (item.type === "text" ? item.text : "")).join("");
