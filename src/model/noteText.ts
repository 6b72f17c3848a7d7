import type { Endnote, Footnote } from "./document";
import { isRun, type ParagraphContent, type Run } from "./paragraph";
import { plainTextOf } from "./paragraphText";

/** The text of a note as it stands at the foot of the page, a line for each paragraph. */
export const getFootnoteText = (note: Footnote | Endnote): string =>
  note.content.map((paragraph) => plainTextOf(paragraph.content.flatMap(shownRuns))).join("\n");

/** Citations stand in fields and links, revised words in insertions: the reader sees them all. */
function shownRuns(item: ParagraphContent): readonly Run[] {
  switch (item.type) {
    case "run":
      return [item];
    case "hyperlink":
      return item.children.filter(isRun);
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
