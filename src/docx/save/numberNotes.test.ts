/*
 * Builds small books with footnotes, runs them through `numberNotes` and compares the ids in the
 * text and in the footnotes part. The notes keep their places in the part, so only their ids tell
 * what was renumbered.
 */
import { expect, test } from "vitest";
import { makeDocx } from "../../model/read/docxFixture";
import { unzipDocx } from "../../model/read/docxPackage";
import { numberNotes } from "./numberNotes";
import { p } from "./savingFixture";

/**
 * The separator has a type, so it must keep its id 0 and stay out of the numbering.
 */
const makeBook = (references: readonly number[], notes: readonly number[]) =>
  makeDocx(references.map((id) => p(`<w:footnoteReference w:id="${id}"/>`)).join(""), {
    "word/footnotes.xml": `<w:footnotes><w:footnote w:type="separator" w:id="0"/>${notes
      .map((id) => `<w:footnote w:id="${id}"/>`)
      .join("")}</w:footnotes>`,
  });

const listIds = (text = "") => Array.from(text.matchAll(/w:id="(\d+)"/g), ([, id]) => Number(id));

// In the first row the references 3, 1, 2 become 1, 2, 3, and the notes 1, 2, 3 follow as 2, 3, 1.
// In the second nothing refers to note 2, which moves behind the last one as 4.
test.each([
  ["moved", [3, 1, 2], [1, 2, 3], [1, 2, 3], [2, 3, 1]],
  ["deleted", [1, 3], [1, 2, 3], [1, 3], [1, 4, 3]],
  ["copied", [1, 99, 2], [1, 2, 99], [1, 2, 99], [1, 99, 2]],
])("the text refers to its notes in their order after one was %s", async (_what, ...ids) => {
  const [references, notes, newReferences, newNotes] = ids;
  const book = new Blob([await makeBook(references, notes)]);
  const numbered = await numberNotes(book);
  const { documentXml, footnotesXml } = await unzipDocx(await numbered.arrayBuffer());
  expect([listIds(documentXml), listIds(footnotesXml)]).toEqual([newReferences, [0, ...newNotes]]);
});

test("a book whose notes are in order stays the very same, and so does a damaged one", async () => {
  // Gaps do no harm, nor does the unused note 7, since it is already above the last reference.
  const book = new Blob([await makeBook([1, 5], [1, 5, 7])]);
  for (const docx of [book, book.slice(9)]) expect(await numberNotes(docx)).toBe(docx);
});
