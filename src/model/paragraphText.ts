/*
 * Turns a paragraph into one string by walking its content in order and joining what each item
 * yields. Runs that stand directly in the paragraph give tabs and breaks as characters, whereas
 * links and fields go through `plainTextOf`, which keeps their text alone.
 */
import {
  isRun,
  type Paragraph,
  type ParagraphContent,
  type Run,
  type RunContent,
} from "./paragraph";

/** The text of a paragraph without that of content controls, tracked changes and equations. */
export const getParagraphFullText = (paragraph: Paragraph): string =>
  paragraph.content.map(textOfItem).join("");

function textOfItem(item: ParagraphContent): string {
  switch (item.type) {
    case "run":
      return item.content.map(textOfRunContent).join("");
    case "hyperlink":
      return plainTextOf(item.children.filter(isRun));
    case "simpleField":
      return plainTextOf(item.content);
    case "complexField":
      // The instruction in `fieldCode` stays out, since a reader sees the result.
      return plainTextOf(item.fieldResult);
    default:
      return "";
  }
}

function textOfRunContent(content: RunContent): string {
  switch (content.type) {
    case "text":
      return content.text;
    case "tab":
      return "\t";
    case "break":
      // A column break and one without a type both count as a line feed.
      return content.breakType === "page" ? "\f" : "\n";
    default:
      return "";
  }
}

/** The text of runs without tabs and breaks. */
export const plainTextOf = (runs: readonly Run[]): string =>
  runs
    .flatMap((run) => run.content)
    .map((content) => (content.type === "text" ? content.text : ""))
    .join("");
