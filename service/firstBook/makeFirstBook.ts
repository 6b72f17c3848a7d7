/*
 * Turns a small Markdown-like text into the paragraphs, footnotes and footer that createManuscript
 * needs. Empty lines part the text into blocks, the signs at the start of a block choose its
 * style, and toRuns then cuts the words into plain, italic and footnote pieces. The style ids used
 * here have to exist in BOOK_STYLES.
 */
import type { Footnote, HeaderFooter } from "../../src/model/document";
import type { Paragraph, Run, RunContent } from "../../src/model/paragraph";
import { createManuscript } from "../books/createManuscript";
import { BOOK_PAGE, BOOK_STYLES } from "./bookStyles";
import refuge from "./refuge.png?inline";
import story from "./slackWater.md?raw";

/** The story as a DOCX, with all that a novel may hold: chapters, a picture, a footnote. */
export function makeFirstBook(): Promise<Uint8Array<ArrayBuffer>> {
  const blocks = story.trim().split(/\n\n+/);
  const isNote = (block: string) => block.startsWith("[^");
  // Notes are taken out first, so one that stands between a heading and its text does not hide the
  // heading from toParagraph.
  const paragraphs = blocks.filter((block) => !isNote(block));
  const footnotes = blocks.filter(isNote).map(toFootnote);
  // The first paragraph has none before it, so undefined falls back to "". The key "pageNumber"
  // has to match the rId in footerReferences.
  return createManuscript(
    paragraphs.map((block, index) => toParagraph(block, paragraphs[index - 1])),
    {
      styles: BOOK_STYLES,
      footnotes,
      footers: new Map([["pageNumber", PAGE_NUMBER]]),
    },
    { ...BOOK_PAGE, footerReferences: [{ type: "default", rId: "pageNumber" }] },
  );
}

function toParagraph(block: string, before = ""): Paragraph {
  // "## One" gives the marks "##" and the text " One", hence the trim. Without marks exec gives
  // null, and text falls back to the whole block.
  const [, marks, text = block] = /^(#+|!|---)(.*)$/s.exec(block) ?? [];
  switch (marks) {
    case "#":
      return inStyle("Title", toRuns(text.trim()));
    case "##":
      return inStyle("Heading1", toRuns(text.trim()));
    case "---":
      return inStyle("SceneBreak", toRuns("⁂"));
    case "!":
      return inStyle("Picture", [picture(/\[(.*)\]/.exec(text)?.[1] ?? "")]);
    default:
      // After a heading or a break nothing has to tell the paragraph from the one above.
      return inStyle(/^(#|---)/.test(before) ? "FirstParagraph" : "Normal", toRuns(text));
  }
}

/**
 * Normal is the default style in BOOK_STYLES, so its paragraphs need not name it.
 */
const inStyle = (styleId: string, content: readonly Run[]): Paragraph => ({
  type: "paragraph",
  ...(styleId !== "Normal" && { formatting: { styleId } }),
  content,
});

/** Between underscores the text is italic; [^…] stands for the footnote. */
const toRuns = (text: string): Run[] =>
  text
    .split(/(_[^_]+_|\[\^\w+\])/)
    .filter(Boolean)
    .map((piece) => {
      // The group in split keeps the marks: "a _b_" becomes "a ", "_b_" and "", and the filter
      // drops the empty end.
      if (piece.startsWith("[^")) {
        // The same fixed id as in toFootnote, so the story may hold one note only.
        return run({ type: "footnoteRef", id: 1 }, { vertAlign: "superscript" });
      }
      return piece.startsWith("_")
        ? run({ type: "text", text: piece.slice(1, -1) }, { italic: true })
        : run({ type: "text", text: piece });
    });

const run = (content: RunContent, formatting?: Run["formatting"]): Run => ({
  type: "run",
  ...(formatting && { formatting }),
  content: [content],
});

const toFootnote = (block: string): Footnote => ({
  type: "footnote",
  id: 1,
  noteType: "normal",
  content: [inStyle("FootnoteText", toRuns(block.replace(/^\[\^\w+\]:/, "")))],
});

const EMU_PER_INCH = 914_400;

/**
 * Four inches is 3,657,600 EMU, which fits the text width of about 4.4 inches.
 */
const picture = (alt: string): Run =>
  run({
    type: "drawing",
    image: {
      type: "image",
      rId: "",
      id: "1",
      src: refuge,
      alt,
      size: { width: 4 * EMU_PER_INCH, height: 2.4 * EMU_PER_INCH },
      wrap: { type: "inline" },
    },
  });

/**
 * The "1" is just the field's stored result; a program that lays out the pages puts in the real
 * number.
 */
const PAGE_NUMBER: HeaderFooter = {
  type: "footer",
  hdrFtrType: "default",
  content: [
    {
      type: "paragraph",
      formatting: { styleId: "Footer" },
      content: [
        {
          type: "simpleField",
          instruction: " PAGE ",
          fieldType: "PAGE",
          content: [run({ type: "text", text: "1" })],
        },
      ],
    },
  ],
};
