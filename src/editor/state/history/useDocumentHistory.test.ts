/*
 * Checks which differences between two documents make a new version, by holding variants of one
 * small document against it. Blocks are compared by value and the headers by identity, while notes
 * do not count.
 */
import { expect, test } from "vitest";
import type { BlockContent, Document, DocxPackage } from "../../../model/document";
import { DEFAULT_THEME } from "../../../model/read/parseTheme";
import { isSameVersion } from "./useDocumentHistory";

const paragraph = (text: string): BlockContent => ({
  type: "paragraph",
  content: [{ type: "run", content: [{ type: "text", text }] }],
});
const base: Document = {
  package: {
    document: { content: [paragraph("a"), paragraph("b")], finalSectionProperties: {} },
    headers: new Map(),
    theme: DEFAULT_THEME,
    numbering: { abstractNums: [], nums: [] },
    relationships: new Map(),
    media: new Map(),
  },
};
/**
 * The copy is shallow: parts that are not named stay the very objects of `base`. Fresh maps here
 * would make even equal text count as another version.
 */
const changed = (parts: Partial<DocxPackage>): Document => ({
  package: { ...base.package, ...parts },
});
const withBlocks = (...content: BlockContent[]) =>
  changed({ document: { ...base.package.document, content } });

test.each([
  ["the same text in new records", withBlocks(paragraph("a"), paragraph("b")), true],
  ["another text", withBlocks(paragraph("a"), paragraph("c")), false],
  ["one paragraph less", withBlocks(paragraph("a")), false],
  ["a new list of headers", changed({ headers: new Map() }), false],
  ["other notes", changed({ footnotes: [] }), true],
  ["no document", null, false],
])("%s", (_what, document, isSame) => expect(isSameVersion(base, document)).toBe(isSame));
