import type { Paragraph, ParagraphContent, Run, RunContent } from "../../../model/paragraph";
import { isHidden } from "../../state/convert/inlineToNodes";

/** The text that can be searched for. Fields, tracked changes, notes and hidden words have none. */
export const getParagraphPlainText = (paragraph: Paragraph): string =>
  paragraph.content.map(getItemText).join("");

/** What one item of a paragraph adds to its text. */
export function getItemText(item: ParagraphContent): string {
  if (item.type === "run") return getRunText(item);
  if (item.type !== "hyperlink") return "";
  return item.children.map((child) => (child.type === "run" ? getRunText(child) : "")).join("");
}

export const getRunText = (run: Run): string =>
  isHidden(run) ? "" : run.content.map(getPartText).join("");

function getPartText(part: RunContent): string {
  if (part.type === "text") return part.text;
  if (part.type === "tab") return "\t";
  const isLineBreak =
    part.type === "break" && (!part.breakType || part.breakType === "textWrapping");
  return isLineBreak ? "\n" : "";
}
