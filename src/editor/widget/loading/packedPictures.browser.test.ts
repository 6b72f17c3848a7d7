/*
 * Checks in a browser how pictures travel between a DOCX file, the editing view, the painted pages
 * and the clipboard. Within the text a picture is only a short reference; its data is written out
 * where something leaves the editor, as in a copy, in the document given to the host or in a saved
 * file. The first test reads a book with a sound and a damaged picture, the second pastes a
 * picture into a text without any.
 */
import { expect, test } from "vitest";
import { makeDocx } from "../../../model/read/docxFixture";
import { unzipDocx } from "../../../model/read/docxPackage";
import { openWidget, paragraph } from "../widgetFixture";

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${"<g/>".repeat(99)}</svg>`;
const DATA_URL = `data:image/svg+xml;base64,${btoa(PICTURE)}`;
const IMAGE = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/image";

const picture = (id: number) => `<w:p><w:r><w:drawing><wp:inline>
  <wp:extent cx="95250" cy="95250"/><wp:docPr id="${id}" descr="No. ${id}"/>
  <a:graphic><a:graphicData><pic:pic><pic:blipFill><a:blip r:embed="rId${id}"/></pic:blipFill>
  <pic:spPr/></pic:pic></a:graphicData></a:graphic></wp:inline></w:drawing></w:r></w:p>`;

/** With a second picture that is damaged. */
async function makeBook(): Promise<ArrayBuffer> {
  const relationships = [1, 2].map(
    (id) => `<Relationship Id="rId${id}" Type="${IMAGE}" Target="media/image${id}.svg"/>`,
  );
  const docx = await makeDocx(paragraph("a") + picture(1) + picture(2), {
    "word/_rels/document.xml.rels": `<Relationships>${relationships.join("")}</Relationships>`,
    "word/media/image1.svg": PICTURE,
    "word/media/image2.svg": PICTURE.replaceAll("g", "b"),
  });
  const name = "word/media/image2.svg";
  // Latin1 makes one character of each byte, so an index in the string is an offset in the file. A
  // ZIP entry has its name in front of its data, and the first place found is that one, since the
  // directory with all names comes last. The 20 bytes behind it are overwritten.
  const start = new TextDecoder("latin1").decode(docx).indexOf(name) + name.length;
  docx.fill(255, start, start + 20);
  return docx.buffer;
}

test("pictures stay in their book until a page shows them, and leave the program whole", async () => {
  const documentBuffer = await makeBook();
  const desk = await openWidget({ documentBuffer });
  await desk.seesText("a");
  const shown = () =>
    [...desk.element.querySelectorAll<HTMLImageElement>(".layout-page img")].map(
      ({ src, alt, width, naturalWidth }) => [src.split(":")[0], alt, width, naturalWidth],
    );
  // At 9525 units to a pixel, 95250 are the width of 10, whereas the sound file is 9 wide by
  // itself. A natural width of 0 means that the browser could not decode the damaged one, which
  // keeps its place and its description all the same.
  await expect.poll(shown).toEqual([
    ["blob", "No. 1", 10, 9],
    ["data", "No. 2", 10, 0],
  ]);

  const view = desk.handle.getEditorRef()!.getView()!;
  const { doc } = view.state;
  expect(doc.toString()).toBe('doc(paragraph("a"), paragraph(image), paragraph(image))');
  // The first paragraph takes up positions 0 to 3, one for the letter and two for its borders. So
  // 3 to 6 is the second paragraph, with its picture.
  const copied = view.serializeForClipboard(doc.slice(3, 6)).dom.querySelector("img");
  expect(copied?.getAttribute("src")).toBe(DATA_URL);
  expect(desk.handle.getDocument()?.package.media.get("media/image1.svg")?.dataUrl).toBe(DATA_URL);

  // A paragraph that is written anew keeps the picture that the file has.
  view.dispatch(view.state.tr.insertText("b", 4));
  const saved = (await desk.handle.save())!;
  // The damaged entry is left out here, as its data can't be unpacked.
  const { documentXml, media } = await unzipDocx(saved, (path) => !path.endsWith("image2.svg"));
  // Position 4 is just before the first picture, so the new letter precedes `rId1`. Both
  // references must have kept the ids of the file.
  expect(documentXml).toMatch(/<w:t>b<\/w:t>.*r:embed="rId1".*r:embed="rId2"/s);
  expect([...media.keys()]).toEqual(["word/media/image1.svg"]);
});

test("a picture that an author puts in is one of the book, also where it is copied to", async () => {
  const desk = await openWidget({ documentBuffer: (await makeDocx(paragraph("a"))).buffer });
  await desk.seesText("a");
  const view = desk.handle.getEditorRef()!.getView()!;
  const clipboardData = new DataTransfer();
  clipboardData.items.add(new File([PICTURE], "a.svg", { type: "image/svg+xml" }));
  view.dom.dispatchEvent(new ClipboardEvent("paste", { clipboardData }));
  const sources = () => {
    const found: string[] = [];
    // `void` matters: a callback that returned false would keep `descendants` from going into a
    // node's children.
    view.state.doc.descendants(({ attrs }) => void (attrs.src && found.push(attrs.src)));
    return found;
  };
  await expect.poll(sources).toHaveLength(1);
  // Too short for a data URL: the text holds a reference and not the picture.
  expect(sources()[0]).toMatch(/^picture:.{1,40}$/);

  const { dom } = view.serializeForClipboard(view.state.doc.slice(0, 4));
  // Two pieces mean that the data occurs exactly once in the copied HTML.
  expect(dom.innerHTML.split(btoa(PICTURE))).toHaveLength(2);
  view.pasteHTML(dom.innerHTML);
  // Of another window nobody here knows the pictures.
  view.pasteHTML(dom.innerHTML.replaceAll("picture:", "picture:other-"));
  // The paste with the unknown reference must end up with the same source as the others, which it
  // can only get from the data that was copied along.
  await expect.poll(() => new Set(sources()).size).toBe(1);
  expect(sources()).toHaveLength(3);

  const { documentXml, media } = await unzipDocx((await desk.handle.save())!);
  expect(documentXml.match(/r:embed="rId\d+"/g)).toHaveLength(3);
  const texts = [...media].map(([path, data]) => [path, new TextDecoder().decode(data)]);
  // Three references share one file, with the bytes that were pasted.
  expect(texts).toEqual([["word/media/image1.svg", PICTURE]]);
});
