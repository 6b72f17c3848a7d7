import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { makeDocx } from "../../../model/read/docxFixture";
import { openWidget, paragraph } from "../widgetFixture";

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>`;

test("a copied picture is pasted with its data, and one that has only an address is missed", async () => {
  const desk = await openWidget({ documentBuffer: (await makeDocx(paragraph("a"))).buffer });
  await desk.seesText("a");
  const paste = (...files: File[]) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/html", `<img src="https://example.org/a.svg">`);
    for (const file of files) clipboardData.items.add(file);
    const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
    desk.handle.getEditorRef()?.getView()?.dom.dispatchEvent(event);
  };
  paste();
  await expect.element(page.getByText("A picture was left out")).toBeVisible();
  paste(new File([PICTURE], "a.svg", { type: "image/svg+xml" }));
  const sources = () =>
    [...desk.element.querySelectorAll<HTMLImageElement>(".layout-page img")].map(({ src }) => src);
  await expect.poll(sources).toEqual([`data:image/svg+xml;base64,${btoa(PICTURE)}`]);
});
