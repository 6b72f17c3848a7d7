/*
 * Checks which section's default header is found, changed and removed when sections inherit from
 * the ones before them. Books are built with three sections, and each result is reduced to the ids
 * that the sections name and the content that is found.
 */
import { expect, test } from "vitest";
import type { Document } from "../../../model/document";
import type { HeaderFooterReference, SectionProperties } from "../../../model/section";
import { sectionsOf } from "../../state/convert/sectionBreaks";
import { documentOf, para } from "../../state/convert/testModel";
import { changeHeaderFooter, findHeaderFooter, removeHeaderFooter } from "./defaultHeaderFooter";

/** A book with three sections, given by the headers that they name. */
function bookWith(...headers: (readonly HeaderFooterReference[] | undefined)[]): Document {
  const [first, second, last] = headers.map(
    (headerReferences): SectionProperties => (headerReferences ? { headerReferences } : {}),
  );
  const document = documentOf(
    [
      { ...para("a"), sectionProperties: first! },
      { ...para("b"), sectionProperties: second! },
    ],
    {
      headers: new Map(
        headers
          .flatMap((references) => references ?? [])
          .map(({ rId, type }) => [
            rId,
            { type: "header", hdrFtrType: type, content: [para(`old ${rId}`)] },
          ]),
      ),
    },
  );
  // The last section has its properties on the body, the others on a paragraph.
  const body = { ...document.package.document, finalSectionProperties: last! };
  return { ...document, package: { ...document.package, document: body } };
}

const refer = (rId: string, type: HeaderFooterReference["type"] = "default") => [{ type, rId }];
const show = (document: Document) => ({
  references: sectionsOf(document).map(({ headerReferences = [] }) =>
    headerReferences.map(({ rId }) => rId).join(" "),
  ),
  shown: findHeaderFooter(document, "header")?.content,
});

test("a section that names no header has that of the one before it", () => {
  // The third section names a header for its first page only, so the search from the end stops at
  // r2. Changing it replaces the content under that id and leaves all references alone.
  const book = bookWith(refer("r1"), refer("r2"), refer("r3", "first"));
  expect(show(book).shown).toEqual([para("old r2")]);
  expect(show(changeHeaderFooter(book, "header", [para("new")]))).toEqual({
    references: ["r1", "r2", "r3"],
    shown: [para("new")],
  });
  // The second section's list is now empty, so it falls back to r1.
  expect(show(removeHeaderFooter(book, "header")).references).toEqual(["r1", "", "r3"]);
});

test("a new header is for all sections, and there is none before it is written", () => {
  const book = bookWith(undefined, undefined, refer("r3", "first"));
  // Without blocks and without a header to change, the very same object comes back.
  expect(changeHeaderFooter(book, "header")).toBe(book);
  // The reference goes into the first section, from which the others inherit; r3 stays, as it is
  // of another type.
  expect(show(changeHeaderFooter(book, "header", [para("new")]))).toEqual({
    references: ["rId_new_header", "", "r3"],
    shown: [para("new")],
  });
});
