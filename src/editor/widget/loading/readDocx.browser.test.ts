/*
 * Tests the reading of long texts, which reach the page as a beginning and a rest. Put together by
 * `addTheRest`, the two must equal what `parseDocx` reads in one go, and a text that is edited and
 * saved must differ from its file only in the paragraphs that were touched. The last test breaks
 * the worker on purpose and expects an error message instead of endless waiting.
 */
import { EditorState } from "prosemirror-state";
import { expect, onTestFinished, test, vi } from "vitest";
import { repackDocx } from "../../../docx/save/repackDocx";
import type { Document, RestOfDocument } from "../../../model/document";
import { makeDocx } from "../../../model/read/docxFixture";
import { unzipDocx } from "../../../model/read/docxPackage";
import { parseDocx } from "../../../model/read/parseDocx";
import { mendJoin } from "../../schema/base/mendJoin";
import { fromProseDoc } from "../../state/convert/fromProseDoc";
import { convertRest, toProseDoc } from "../../state/convert/toProseDoc";
import { addTheRest } from "./addTheRest";
import { readDocx } from "./readDocx";

/** With something in each of them that no page shows. */
const paragraphs = Array.from(
  { length: 700 },
  (_, index) =>
    `<w:p><w:pPr><w:divId w:val="${index}"/></w:pPr><w:r><w:t>No. ${index}.</w:t></w:r></w:p>`,
);
const comment = `<w:commentRangeStart w:id="1"/>${paragraphs.slice(65, 75).join("")}<w:commentRangeEnd w:id="1"/>`;
/**
 * Holds for everything up to No. 299, as a section is described at its end. The rest falls under
 * the empty properties that close the text.
 */
const small = `<w:sectPr><w:pgSz w:w="5000" w:h="8000"/></w:sectPr>`;
const text = [
  ...paragraphs.slice(0, 65),
  comment,
  ...paragraphs.slice(75, 300),
  `<w:p><w:pPr>${small}</w:pPr></w:p>`,
  ...paragraphs.slice(300),
  "<w:sectPr/>",
].join("");

/**
 * Settles only for a text that comes in two parts: one that arrived whole would never call
 * `onRest`. The beginning is set by then, because `readDocx` asks for the rest after handing it
 * over.
 */
const read = (bytes: ArrayBuffer) =>
  new Promise<{ beginning: Document; rest: RestOfDocument }>((resolve, reject) => {
    let beginning: Document;
    readDocx(bytes, {
      onDocument: (document) => {
        beginning = document;
      },
      onRest: (rest) => resolve({ beginning, rest }),
      onError: reject,
    });
  });

test.each([
  ["alone", 0],
  ["behind others", 65],
])("a paragraph as long as a book arrives whole, %s", async (_where, before) => {
  // Bold changes from run to run, so no two neighbours could pass for a single run.
  const pieces = Array.from(
    { length: 12_000 },
    (_, index) => `<w:r><w:rPr><w:b w:val="${index % 2}"/></w:rPr><w:t>${index}</w:t></w:r>`,
  );
  const body = [...paragraphs.slice(0, before), `<w:p>${pieces.join("")}</w:p>`, ...paragraphs];
  const { buffer } = await makeDocx(body.join(""));
  const document = await new Promise<Document>((resolve, reject) => {
    let beginning: Document;
    readDocx(buffer, {
      onDocument: (read) => {
        beginning = read;
        // A document without this mark is complete, and no rest will follow.
        if (!read.isBeginning) resolve(read);
      },
      onRest: (rest) => resolve(addTheRest(beginning, rest)),
      onError: reject,
    });
  });
  const expected = await parseDocx(buffer, { preloadFonts: false });
  expect(document.package.document).toEqual(expected.package.document);
});

/** The paragraphs of the saved text that are not in the file, and how many of the file's are missing. */
async function findChanges(state: EditorState, document: Document) {
  const { documentXml } = await unzipDocx(await repackDocx(fromProseDoc(state.doc, document)));
  // Paragraphs are compared as strings, so one that nobody touched has to be saved exactly as it
  // was in the file.
  const [before, after] = [divide(text), divide(/<w:body>(.*)<\/w:body>/s.exec(documentXml)?.[1])];
  return {
    added: after.filter((part) => !before.includes(part)),
    missing: before.filter((part) => !after.includes(part)).length,
  };
}

/**
 * The lookbehind cuts after each closing tag without consuming it, so every paragraph keeps its
 * end.
 */
const divide = (body = "") => body.split(/(?<=<\/w:p>)/);

test("the first pages of a long text can be written on and saved before the rest is there", async () => {
  const { beginning, rest } = await read((await makeDocx(text)).buffer);
  const { document } = beginning.package;
  // The beginning stops before No. 299, so its last section is the small one and not that of the
  // whole file.
  expect(document.finalSectionProperties).toMatchObject({ pageWidth: 5000 });

  let state = EditorState.create({ doc: toProseDoc(beginning) });
  state = state.apply(state.tr.insertText("New. ", 1));
  // Awaited only further down. It saves the beginning alone, and still a single paragraph may be
  // missing: those not yet shown must be in the saved file as well.
  const saving = findChanges(state, beginning);
  const written = { added: [paragraphs[0]?.replace("No.", "New. No.")], missing: 1 };

  // Taken before the rest is added, this is the position between the last paragraph of the
  // beginning and the first that follows.
  const border = state.doc.content.size;
  const following = { ...beginning, package: { ...beginning.package, document: rest.body } };
  state = state.apply((await convertRest(following))(state));
  const whole = addTheRest(beginning, rest);
  expect(await findChanges(state, whole)).toEqual(written);
  expect(await saving).toEqual(written);

  // Joined, the two paragraphs at the border are one with all that was in both.
  state = state.apply(mendJoin(state.tr.join(border)));
  const { length } = document.content;
  // If the beginning had 80 blocks, No. 79 would take in the run of No. 80. Missing from the
  // file's paragraphs are then these two and No. 0, which was changed before.
  expect(await findChanges(state, whole)).toEqual({
    added: [
      ...written.added,
      paragraphs[length - 1]?.replace("</w:p>", `<w:r><w:t>No. ${length}.</w:t></w:r></w:p>`),
    ],
    missing: 3,
  });
});

test.each<[string, (worker: Worker) => void]>([
  ["whose reader dies", (worker) => worker.terminate()],
  ["that finds no room", (worker) => worker.dispatchEvent(new MessageEvent("messageerror"))],
])("a text %s ends with a sentence", async (_what, fail) => {
  // Kept from before the spy is set, or the replacement below would call itself.
  const { postMessage } = Worker.prototype;
  const sending = vi.spyOn(Worker.prototype, "postMessage");
  onTestFinished(() => sending.mockRestore());
  sending.mockImplementation(function (this: Worker, message, transfer) {
    // The failure waits for the first answer, since `readDocx` starts to watch for the worker's
    // death only then.
    this.addEventListener("message", () => fail(this), { once: true });
    postMessage.call(this, message, transfer as StructuredSerializeOptions);
  });
  const { buffer } = await makeDocx(text);
  await expect(read(buffer)).rejects.toContain("the file is too large");
});
