/*
 * Builders turn strings into runs, paragraphs, tables and documents, each resting on the one below
 * it, and `show` goes the other way, so that a test can compare a paragraph as one string. A bare
 * string anywhere becomes a run without formatting.
 */
import type { BlockContent, Document, DocxPackage } from "../../../model/document";
import type { ParagraphFormatting, TextFormatting } from "../../../model/formatting";
import type { Paragraph, ParagraphContent, Run, RunContent } from "../../../model/paragraph";
import { parseTheme } from "../../../model/read/parseTheme";
import type { Table, TableCell } from "../../../model/table";

// Small documents of the model for tests, written and shown as text.

export const run = (content: string | RunContent[], formatting?: TextFormatting): Run => ({
  type: "run",
  content: typeof content === "string" ? [{ type: "text", text: content }] : content,
  ...(formatting && { formatting }),
});

type Items = readonly (string | ParagraphContent)[];

export const para = (...items: Items): Paragraph => ({
  type: "paragraph",
  content: items.map((item) => (typeof item === "string" ? run(item) : item)),
});

/**
 * `para` sets no `formatting`, and the object given here goes in uncopied, so a test can check for
 * it by identity.
 */
export const styled = (formatting: ParagraphFormatting, ...items: Items): Paragraph => ({
  ...para(...items),
  formatting,
});

/** A table given by the text of its cells, or by the cells themselves. */
export const table = (...rows: (string | TableCell)[][]): Table => ({
  type: "table",
  rows: rows.map((cells) => ({
    type: "tableRow",
    cells: cells.map((one) => (typeof one === "string" ? cell(one) : one)),
  })),
});

export const cell = (text: string, formatting?: TableCell["formatting"]): TableCell => ({
  type: "tableCell",
  content: [para(text)],
  ...(formatting && { formatting }),
});

/**
 * `parts` comes last, so a given part replaces the default whole and is not merged with it; a
 * `document` among them would displace `content`.
 */
export const documentOf = (
  content: readonly BlockContent[],
  parts: Partial<DocxPackage> = {},
): Document => ({
  package: {
    document: { content },
    theme: parseTheme(undefined),
    numbering: { abstractNums: [], nums: [] },
    relationships: new Map(),
    media: new Map(),
    ...parts,
  },
});

/** A paragraph in one line, such as `plain {bold:true}bold <bookmarkEnd 1>`. */
export const show = ({ content }: Pick<Paragraph, "content">): string =>
  content.map(showItem).join(" ");

/**
 * Containers call this again for their children: an insertion with id 1 around a run "a" reads
 * `insertion 1(a)`. What falls to the default must have an `id`.
 */
function showItem(item: ParagraphContent): string {
  switch (item.type) {
    case "run":
      return showSet(item.formatting) + item.content.map(showPart).join("");
    case "hyperlink":
      return `link(${item.children.map(showItem).join(" ")})`;
    case "simpleField":
    case "inlineSdt":
      return `${item.type}(${item.content.map(showItem).join(" ")})`;
    case "complexField":
      return `${item.type}(${item.fieldResult.map(showItem).join(" ")})`;
    case "mathEquation":
    case "rawXml":
      return `<${item.type}>`;
    case "insertion":
    case "deletion":
    case "moveFrom":
    case "moveTo":
      return `${item.type} ${item.info.id}(${item.content.map(showItem).join(" ")})`;
    default:
      return `<${item.type} ${item.id}>`;
  }
}

function showPart(part: RunContent): string {
  if (part.type === "text") return part.text;
  // An empty text body still counts as a box and reads `box()`, while a shape without one reads
  // `<shape>`.
  const boxed = part.type === "shape" ? part.shape.textBody?.content : undefined;
  return boxed ? `box(${boxed.map(show).join(" ¶ ")})` : `<${part.type}>`;
}

/**
 * Quotes inside values go too, and the order of keys shows: `{ bold: true }` reads `{bold:true}`,
 * an empty record `{}`, an absent one nothing.
 */
export const showSet = (record: object | undefined) =>
  record ? JSON.stringify(record).replaceAll('"', "") : "";
