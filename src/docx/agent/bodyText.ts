import type { DocumentBody } from "../../model/document";
import type { TextFormatting } from "../../model/formatting";
import { isRun, type Paragraph, type Run } from "../../model/paragraph";
import type { Table } from "../../model/table";
import { getParagraphText, getRunText } from "./editParagraphText";

/** A stretch of text that is formatted alike. */
export type FormattedSegment = Readonly<{
  text: string;
  formatting?: TextFormatting;
  isHyperlink?: true;
  /** "" for a link that leads nowhere. */
  hyperlinkUrl?: string;
}>;

/** A line for each block; the paragraphs of a table stand in one line, with tabs between them. */
export const getBodyText = ({ content }: DocumentBody): string =>
  content
    .map((block) => (block.type === "paragraph" ? getParagraphText(block) : getTableText(block)))
    .join("\n");

const getTableText = ({ rows }: Table): string =>
  rows
    .flatMap(({ cells }) => cells.flatMap(({ content }) => content))
    .flatMap((block) => (block.type === "paragraph" ? getParagraphText(block) : []))
    .join("\t");

/** The text of the paragraphs outside tables. */
export const getFormattedSegments = ({ content }: DocumentBody): FormattedSegment[] =>
  content.flatMap((block) => (block.type === "paragraph" ? extractParagraphSegments(block) : []));

const extractParagraphSegments = ({ content }: Paragraph): FormattedSegment[] =>
  content.flatMap((item) => {
    if (item.type === "run") return segmentsOf(item);
    if (item.type !== "hyperlink") return [];
    return item.children
      .filter(isRun)
      .flatMap(segmentsOf)
      .map((segment) => ({ ...segment, isHyperlink: true, hyperlinkUrl: item.href ?? "" }));
  });

function segmentsOf(run: Run): FormattedSegment[] {
  const text = getRunText(run);
  const { formatting } = run;
  if (!text) return [];
  return [formatting ? { text, formatting } : { text }];
}
