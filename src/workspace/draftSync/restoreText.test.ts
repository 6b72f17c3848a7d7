/*
 * Checks that an older DOCX plus the described changes gives the same document XML as saving the
 * newer text directly. A body is read into a ProseMirror document, edits turn it into newer ones,
 * describeChanges compares two of these, and restoreText applies the answer to the DOCX of the
 * older. Where whole documents are compared, the expected XML comes from the ordinary save, not
 * from a fixed string.
 */
import { Fragment } from "prosemirror-model";
import { EditorState, type Transaction } from "prosemirror-state";
import { expect, test } from "vitest";
import { repackDocx } from "../../docx/save/repackDocx";
import { p, r, read, save } from "../../docx/save/savingFixture";
import { mendJoin } from "../../editor/schema/base/mendJoin";
import { fromProseDoc } from "../../editor/state/convert/fromProseDoc";
import { toProseDoc } from "../../editor/state/convert/toProseDoc";
import { unzipDocx } from "../../model/read/docxPackage";
import { packPicture } from "../../model/read/packedPictures";
import { restoreText } from "./restoreText";
import { describeChanges } from "./textChanges";

/** With much that no page shows. */
const french = '<w:rPr><w:lang w:val="fr-FR"/></w:rPr>';
const control = (content: string) =>
  `<w:sdt><w:sdtPr><w:tag w:val="t"/></w:sdtPr><w:sdtContent>${content}</w:sdtContent></w:sdt>`;
const row = `<w:tr w:rsidR="1"><w:tc><w:tcPr/>${p(r("cell", french))}</w:tc></w:tr>`;
const body = [
  p(r("first", french) + control(r("inside"))),
  control(p(r("second", french))),
  `<w:tbl><w:tblPr><w:tblCaption w:val="c"/></w:tblPr><w:tblGrid/>${row}${row}</w:tbl>`,
  p(r("last"), '<w:pPr><w:divId w:val="7"/></w:pPr>'),
].join("");

/**
 * `at` searches the transaction's document as it is at the time of the call. In a chain, the later
 * search already sees "inxside", so the place of "ell" needs no mapping.
 */
type Edit = (tr: Transaction, at: (text: string) => number) => unknown;

test.each<[string, ...Edit[]]>([
  ["typed letters", (tr, at) => tr.insertText("x", at("side")).insertText("y", at("ell"))],
  ["a divided paragraph", (tr, at) => tr.split(at("cond"))],
  ["joined paragraphs", (tr, at) => mendJoin(tr.join(at("second") - 1))],
  [
    "a part of a paragraph that was divided before",
    (tr, at) => tr.split(at("inside")),
    (tr, at) => tr.insertText("x", at("side")),
  ],
  [
    "a paragraph in another place",
    (tr, at) => {
      const { parent } = tr.doc.resolve(at("last"));
      // The text begins one after the paragraph's start and has four letters, so -1 to +5 covers
      // the whole paragraph. The same node object goes back in, so describeChanges finds it by
      // identity and writes a range.
      tr.delete(at("last") - 1, at("last") + 5).insert(0, parent);
    },
  ],
])("%s: the copy brings back what would have been saved", async (_what, ...edits) => {
  const document = await read(body);
  const states = [toProseDoc(document)];
  for (const edit of edits) {
    const { tr } = EditorState.create({ doc: states.at(-1)! });
    edit(tr, (text) => {
      let place = -1;
      tr.doc.descendants((node, pos) => {
        if (place < 0 && node.text?.includes(text)) place = pos + node.text.indexOf(text);
      });
      return place;
    });
    states.push(tr.doc);
  }
  // Only the last edit is described. After two edits, the divided text is the base that goes into
  // the DOCX, not the original.
  const [before, now] = states
    .slice(-2)
    .map((doc) => ({ doc, editsBesideText: 0, isBeginning: false }));
  const docx = await repackDocx(fromProseDoc(before!.doc, document));
  const changes = describeChanges(before!, now!)!;
  const restored = await unzipDocx(await restoreText({ docx, changes }));
  expect(restored.documentXml).toBe((await save(fromProseDoc(now!.doc, document))).documentXml);
});

test("a copy that was made before the rest of a text had come brings that back, too", async () => {
  const document = await read(body);
  const doc = toProseDoc(document);
  const edited = EditorState.create({ doc }).tr.insertText("x", 2).doc;
  const [before, now] = [doc, edited].map((text) => {
    // Both texts show two blocks, while the DOCX holds all. The changes are the new first block,
    // [1,2] for the untouched second, and [2] for everything from index 2 on in the DOCX.
    const beginning = text.copy(Fragment.from(text.children.slice(0, 2)));
    return { doc: beginning, editsBesideText: 0, isBeginning: true };
  });
  const docx = await repackDocx(document);
  const changes = describeChanges(before!, now!)!;
  const restored = await unzipDocx(await restoreText({ docx, changes }));
  expect(restored.documentXml).toBe((await save(fromProseDoc(edited, document))).documentXml);
});

test("a picture that came in since is not left to a copy of the old text", async () => {
  const document = await read(body);
  const doc = toProseDoc(document);
  const picture = await packPicture(new Blob(["<svg/>"], { type: "image/svg+xml" }));
  const image = { src: picture.address, _picture: picture, rId: "rId_img_1" };
  const { tr } = EditorState.create({ doc });
  const illustrated = tr.insert(1, doc.type.schema.nodes.image!.create(image)).doc;
  const [before, then, now] = [doc, illustrated, tr.insertText("x", 1).doc].map((text) => {
    return { doc: text, editsBesideText: 0, isBeginning: false };
  });
  // No old block has a picture with this src, so nothing can be described. Once `then` is the
  // base, the src is known and typing is told again.
  expect(describeChanges(before!, then!)).toBeNull();
  const docx = await repackDocx(fromProseDoc(illustrated, document));
  const changes = describeChanges(then!, now!)!;
  const { documentXml, media } = await unzipDocx(await restoreText({ docx, changes }));
  expect(documentXml).toMatch(/<w:t>x<\/w:t>.*r:embed="rId\d+"/s);
  expect([...media].map(([path, data]) => [path, new TextDecoder().decode(data)])).toEqual([
    ["word/media/image1.svg", "<svg/>"],
  ]);
});
