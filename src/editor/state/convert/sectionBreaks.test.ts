/*
 * Checks how section breaks go into the editor's nodes and back. In the document a section says
 * how it starts itself, while in the editor the paragraph before it carries the break, so the
 * tests compare the two across that shift by one. They share a book of three one-letter
 * paragraphs, change its nodes with a `Transform`, and print the sections in order as one line.
 */
import { Transform } from "prosemirror-transform";
import { expect, test } from "vitest";
import type { Document } from "../../../model/document";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { fromProseDoc } from "./fromProseDoc";
import { documentOf, para, run, showSet } from "./testModel";
import { toProseDoc } from "./toProseDoc";

/** Three sections, the last of which goes on on the same page. */
const { package: parts } = documentOf([
  { ...para("a"), sectionProperties: { pageWidth: 1, sectionStart: "oddPage" } },
  { ...para("b"), sectionProperties: { pageWidth: 2 } },
  para("c"),
]);
const finalSectionProperties = { pageWidth: 3, sectionStart: "continuous" } as const;
/**
 * The buffer is empty but still truthy, and it has to be there: `breakTypesOf` finds no breaks in
 * a document without one.
 */
const book: Document = {
  package: { ...parts, document: { ...parts.document, finalSectionProperties } },
  originalBuffer: new ArrayBuffer(0),
};

/**
 * The final section hangs on the document and not on a block, so it is added as a last entry. A
 * dash stands for a block that ends no section.
 */
const showSections = ({ package: { document } }: Document) =>
  [...document.content, { sectionProperties: document.finalSectionProperties }]
    .map((block) => ("sectionProperties" in block ? showSet(block.sectionProperties) : "-"))
    .join(" ");

test("a break is shown as the section behind it begins", () => {
  // `a` gets `nextPage` because the section of `b` names no start, and `b` gets `continuous` from
  // the final section. The `oddPage` of the first section shows nowhere, as no break precedes it.
  const types = toProseDoc(book).children.map((node) => paragraphAttrs(node).sectionBreakType);
  expect(types).toEqual(["nextPage", "continuous", null]);
});

test.each([
  ["continuous", "paragraph pageBreak paragraph"],
  ["nextPage", "paragraph paragraph"],
] as const)("a page break that ends a section before a %s one", (sectionStart, expected) => {
  const pageBreak = run([{ type: "break", breakType: "page" }]);
  // Even an empty record makes the paragraph end a section. The page break is expected to be left
  // out where the section behind begins a page anyway.
  const content = [{ ...para("a", pageBreak), sectionProperties: {} }, para("b")];
  const document = { content, finalSectionProperties: { sectionStart } };
  const doc = toProseDoc({ ...book, package: { ...parts, document } });
  expect(doc.children.map(({ type }) => type.name).join(" ")).toBe(expected);
});

// For the break made at `c`, the text before it takes a copy of the final section, width 3 and
// `continuous`, and the final section itself turns to `nextPage`. Changing the break at `a` alters
// the section of `b`, not that of `a`.
test.each<[string, number, Partial<ParagraphAttrs>, string]>([
  [
    "left alone",
    0,
    {},
    "{pageWidth:1,sectionStart:oddPage} {pageWidth:2} - {pageWidth:3,sectionStart:continuous}",
  ],
  [
    "made",
    2,
    { sectionBreakType: "nextPage" },
    "{pageWidth:1,sectionStart:oddPage} {pageWidth:2} {pageWidth:3,sectionStart:continuous} {pageWidth:3,sectionStart:nextPage}",
  ],
  [
    "changed",
    0,
    { sectionBreakType: "continuous" },
    "{pageWidth:1,sectionStart:oddPage} {pageWidth:2,sectionStart:continuous} - {pageWidth:3,sectionStart:continuous}",
  ],
  [
    "removed",
    0,
    { sectionBreakType: null, sectionProperties: null },
    "- {pageWidth:2} - {pageWidth:3,sectionStart:continuous}",
  ],
])("a section break that is %s", (_what, index, attrs, expected) => {
  const tr = new Transform(toProseDoc(book));
  // A one-letter paragraph has size 3, so the third begins at 6. `null` keeps the node's type; the
  // attributes are replaced as a whole, so the old ones are spread in first.
  tr.setNodeMarkup(index * 3, null, { ...tr.doc.child(index).attrs, ...attrs });
  expect(showSections(fromProseDoc(tr.doc, book))).toBe(expected);
});

test("a section keeps the header of one that goes, and names it no more when that comes back", () => {
  const headerReferences = [{ type: "default", rId: "r1" }] as const;
  const content = [
    { ...para("title"), sectionProperties: { headerReferences } },
    { ...para("a"), sectionProperties: { pageWidth: 2 } },
    para("b"),
  ];
  const whole = { ...book, package: { ...parts, document: { content, finalSectionProperties } } };
  const doc = toProseDoc(whole);
  // Takes out the whole first paragraph, and with it the section that named the header.
  const cut = fromProseDoc(new Transform(doc).delete(0, doc.child(0).nodeSize).doc, whole);
  const last = "{pageWidth:3,sectionStart:continuous}";
  const named = "headerReferences:[{type:default,rId:r1}]";
  expect(showSections(cut)).toBe(`{pageWidth:2,${named}} - ${last}`);
  // The uncut text is now written over the cut document, in which `a` names the header. With the
  // title back, that reference has to leave `a` again.
  expect(showSections(fromProseDoc(doc, cut))).toBe(`{${named}} {pageWidth:2} - ${last}`);
});
