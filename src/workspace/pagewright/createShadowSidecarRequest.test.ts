/*
 * Checks which request createShadowSidecarRequest chooses when one manuscript turns into another.
 * Both are written as short strings that manuscript() turns into documents, and show() turns the
 * answer back into a string that the table can state. A full sync is also compared field by field,
 * since show() gives only its kind.
 */
import { expect, test } from "vitest";
import { createShadowSidecarRequest } from "./createShadowSidecarRequest";
import {
  createDefaultPagewrightConfig,
  type PagewrightExtractedDocument,
} from "./pagewrightRecords";

const config = createDefaultPagewrightConfig();

/** Words are paragraphs; "¶" begins a page, ">" an indented paragraph, "_" is an empty one. */
function manuscript(text: string): PagewrightExtractedDocument {
  // "a ¶b _" gives the texts "a", "b" and "", with a page break before index 1.
  const paragraphs = text.split(" ");
  return {
    paragraphs: paragraphs.map((word) => word.replace(/[¶>_]/g, "")),
    pageBreakBefore: paragraphs.flatMap((word, index) => (word.includes("¶") ? index : [])),
    paragraphFormats: paragraphs.map((word) => (word.includes(">") ? { indentLeftPx: 48 } : {})),
  };
}

// In "a b _ ¶c" only one paragraph is new, but the break moves from index 2 to 3, and an edit
// carries no breaks, so the full text is sent. From "a bb c" to "a b b c" one paragraph is added
// too, yet "bb" is not found again behind it, so no single edit fits.
test.each([
  ["a b c", "a b c", "noChange"],
  ["a b c", "a bb c", 'replaceParagraph 1 "bb"'],
  ["a b c", "a >bb c", 'replaceParagraph 1 "bb" indented'],
  ["a ¶b c", "a ¶b cc", 'replaceParagraph 2 "cc"'],
  ["a b c", "a b _ c", 'insertParagraph 2 ""'],
  ["a b c", "a _ b c", 'insertParagraph 1 ""'],
  ["a b c", "a b c >_", 'appendParagraph "" indented'],
  ["a b c", "a >b c", "fullSync"],
  ["a b c", "aa b >c", "fullSync"],
  ["a b c", ">a b _ c", "fullSync"],
  ["a b ¶c", "a b _ ¶c", "fullSync"],
  ["a b c", "a ¶b c", "fullSync"],
  ["a bb c", "a b b c", "resyncNeeded"],
  ["a b c", "a c", "resyncNeeded"],
  ["a b c", "a b", "resyncNeeded"],
  ["a b c", "aa b cc", "resyncNeeded"],
])("from %s to %s: %s", (before, now, expected) => {
  const current = manuscript(now);
  const shadow = createShadowSidecarRequest({ baseline: manuscript(before), current, config });
  expect(show(shadow)).toBe(expected);
  if (shadow.kind === "fullSync") {
    expect(shadow.request).toEqual({ firstPage: 0, pageCount: 0, config, ...current });
  }
});

/**
 * An append has no paragraphIndex, so its string shows none.
 */
function show(shadow: ReturnType<typeof createShadowSidecarRequest>): string {
  if (shadow.kind === "resyncNeeded" || !("edit" in shadow.request)) return shadow.kind;
  const { edit } = shadow.request;
  const index = "paragraphIndex" in edit ? ` ${edit.paragraphIndex}` : "";
  const format = edit.paragraphFormat.indentLeftPx ? " indented" : "";
  return `${edit.type}${index} "${edit.text}"${format}`;
}
