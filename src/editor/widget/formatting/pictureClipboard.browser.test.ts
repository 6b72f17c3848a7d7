/*
 * Checks how pictures get into the document by paste, by drop and within pasted HTML, and in which
 * form `readPicture` stores them. The events are made by hand and dispatched to the editor, with
 * files in a `DataTransfer`. Reading a picture is asynchronous, so results in the page are polled
 * for. Most expectations look at the painted images or at the document; two tests call
 * `readPicture` directly.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { makeDocx } from "../../../model/read/docxFixture";
import { openWidget, paragraph } from "../widgetFixture";
import { readPicture } from "./readPicture";

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>`;

test("a copied picture is pasted with its data, and one that can't be had or shown is missed", async () => {
  const desk = await openWidget({ documentBuffer: (await makeDocx(paragraph("a"))).buffer });
  await desk.seesText("a");
  const paste = (...files: File[]) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/html", `<img src="https://example.org/a.svg">`);
    for (const file of files) clipboardData.items.add(file);
    const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
    desk.handle.getEditorRef()?.getView()?.dom.dispatchEvent(event);
  };
  // Without a file the clipboard holds just an address, so there is nothing to save and the author
  // is told.
  paste();
  await expect.element(page.getByText("A picture was left out")).toBeVisible();
  paste(new File([PICTURE], "a.svg", { type: "image/svg+xml" }));
  // Three bytes are no picture that could be decoded, whatever the type says, so the warning names
  // the file.
  paste(new File(["II*"], "map.tif", { type: "image/tiff" }));
  await expect.element(page.getByText("“map.tif” can't be shown")).toBeVisible();
  const widths = () =>
    [...desk.element.querySelectorAll<HTMLImageElement>(".layout-page img")].map(
      ({ naturalWidth }) => naturalWidth,
    );
  // One image in all: neither the bare address nor the unreadable file left anything behind.
  await expect.poll(widths).toEqual([9]);
});

test("a photo is stored upright, however the camera was held", async () => {
  const canvas = new OffscreenCanvas(2000, 100);
  // An `OffscreenCanvas` needs a context before it can be turned into a blob.
  canvas.getContext("2d")?.fillRect(0, 0, 9, 9);
  const photo = await canvas.convertToBlob({ type: "image/jpeg" });
  // "Turn it by 90 degrees", as a camera writes it.
  const note =
    "ffe1 0022 457869660000 4d4d 002a 00000008 0001 0112 0003 00000001 0006 0000 00000000";
  // Each pair of hexadecimal digits becomes one byte.
  const bytes = Uint8Array.from(note.replaceAll(" ", "").match(/../g) ?? [], (hex) =>
    Number.parseInt(hex, 16),
  );
  // The note has to follow the two bytes that open a JPEG, so the photo is cut there and joined
  // again around it.
  const turned = new File([photo.slice(0, 2), bytes, photo.slice(2)], "a.jpg");
  const upright = await readPicture(turned);
  expect([upright?.width, upright?.height]).toEqual([100, 2000]);
  // With "none" the browser ignores any note about turning, so the size is that of the stored
  // pixels. 2000 by 100 must have become 100 by 2000 in the data itself, not just in how it is
  // shown.
  const stored = await createImageBitmap(await (await fetch(upright!.picture.dataUrl)).blob(), {
    imageOrientation: "none",
  });
  expect([stored.width, stored.height]).toEqual([100, 2000]);
});

test("a picture of a kind that books can't hold is stored as one that they can", async () => {
  const canvas = new OffscreenCanvas(3, 4);
  canvas.getContext("2d");
  const photo = await canvas.convertToBlob({ type: "image/jpeg" });
  const drawing = await canvas.convertToBlob({ type: "image/webp" });
  // A misspelt type comes out as the proper "image/jpeg"; WebP data without a type is stored as
  // PNG, while the same data with its type stays WebP.
  const types = [new Blob([photo], { type: "image/jpg" }), new Blob([drawing]), drawing].map(
    async (file) => (await readPicture(file))?.picture.mimeType,
  );
  expect(await Promise.all(types)).toEqual(["image/jpeg", "image/png", "image/webp"]);
});

test("a wide picture fits into its line, and alone in a paragraph stands at its beginning", async () => {
  const indented = (text: string) =>
    `<w:p><w:pPr><w:ind w:right="900" w:firstLine="900"/></w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`;
  const desk = await openWidget({
    documentBuffer: (await makeDocx(indented("road") + indented(""))).buffer,
  });
  await desk.seesText("road");
  // `replace` with a string changes the first match alone, so the picture is 2000 wide and still 9
  // high.
  const picture = new File([PICTURE.replace('"9"', '"2000"')], "a.svg", { type: "image/svg+xml" });
  const widths = () =>
    [...desk.element.querySelectorAll<HTMLImageElement>(".layout-page img")].map(
      (image) => image.width,
    );
  const editor = desk.handle.getEditorRef();
  const paste = (at: number) => {
    editor?.setSelection(at);
    const clipboardData = new DataTransfer();
    clipboardData.items.add(picture);
    editor
      ?.getView()
      ?.dom.dispatchEvent(new ClipboardEvent("paste", { clipboardData, cancelable: true }));
  };
  // Position 7 is inside the empty second paragraph. Alone there, the picture gives up the
  // first-line indent of 900 twips, 60 pixels, and gains that room: 504 + 60 = 564.
  paste(7);
  await expect.poll(widths).toEqual([564]);
  // Before "road" the indent stays, so 504 pixels are left. This picture comes first in the
  // document and therefore first in the list.
  paste(1);
  await expect.poll(widths).toEqual([504, 564]);
});

test("a picture from a file comes to where it is dropped", async () => {
  const desk = await openWidget({
    documentBuffer: (await makeDocx(paragraph("road") + paragraph("tower"))).buffer,
  });
  await desk.seesText("tower");
  // The last run on the page is "tower"; its right edge, at half its height, is the place just
  // behind the word.
  const run = [...desk.element.querySelectorAll(".layout-run")].at(-1)!;
  const { right: clientX, y, height } = run.getBoundingClientRect();
  const place = { clientX, clientY: y + height / 2 };
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(new File([PICTURE], "a.svg", { type: "image/svg+xml" }));
  run.dispatchEvent(new DragEvent("drop", { dataTransfer, ...place, bubbles: true }));
  // A node without text, such as the picture, is written as "*", which shows where it landed.
  const texts = () =>
    desk.handle
      .getEditorRef()
      ?.getView()
      ?.state.doc.children.map((block) => block.textBetween(0, block.content.size, "", "*"));
  await expect.poll(texts).toEqual(["road", "tower*"]);
});

test("a picture that is pasted among words gets its own size", async () => {
  const desk = await openWidget({ documentBuffer: (await makeDocx(paragraph("road"))).buffer });
  await desk.seesText("road");
  // The HTML gives no width or height, so 40 by 9 can come from nowhere but the picture's own
  // data.
  const source = `data:image/svg+xml;base64,${btoa(PICTURE.replace('"9"', '"40"'))}`;
  desk.handle.getEditorRef()?.getView()?.pasteHTML(`one <img src="${source}"> two`);
  const sizes = () =>
    [...desk.element.querySelectorAll<HTMLImageElement>(".layout-page img")].map(
      ({ width, height }) => [width, height],
    );
  await expect.poll(sizes).toEqual([[40, 9]]);
});
