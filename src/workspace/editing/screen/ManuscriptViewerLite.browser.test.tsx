/*
 * Drives the whole editing screen in a browser with real keys and clicks, against a page service
 * fixture and a desktop bridge whose answers the tests release by hand. openScreen mounts the
 * screen and returns a function that shows another book in the same root, which is how a test
 * changes books without a remount. Documents are built from plain text by docxWith, and saved
 * bytes are turned back into text by textIn. seeText waits until the page is laid out, so keys are
 * typed only once there is a text to receive them.
 */
import "../../../ui/theme.css";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DocxArchive } from "../../../docx/save/DocxArchive";
import { makeDocx } from "../../../model/read/docxFixture";
import { toArrayBuffer } from "../../../model/read/parseDocx";
import type { DesktopBridge, SaveToPathResult } from "../../../services/desktopBridge";
import type { BookRecord } from "../../../services/records/bookRecord";
import { servePage } from "../../app/pageServiceFixture";
import { ManuscriptViewerLite } from "./ManuscriptViewerLite";

const docxWith = async (text: string) =>
  toArrayBuffer(await makeDocx(`<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`));
const ignore = () => {};

// The mock is hoisted above the imports, so the screen gets this map in place of the real one. The
// last test needs its throwing render to reach the error boundary.
vi.mock("../../../components/editor/WorldMap", () => ({
  WorldMap() {
    throw new Error("No map");
  },
}));

beforeEach(async () => {
  await page.viewport(1400, 900);
  // Warnings are not silenced here, so they still show in the test output.
  for (const channel of ["debug", "log", "info", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  await servePage("First", "Second");
});

/** Writes nothing until it is told how that went. */
function holdSaves() {
  const saves: { bytes: ArrayBuffer; answer: (result: SaveToPathResult) => void }[] = [];
  const saveFileToPath: DesktopBridge["saveFileToPath"] = (bytes) =>
    new Promise((answer) => saves.push({ bytes: bytes as ArrayBuffer, answer }));
  window.DesktopBridge = { saveFileToPath };
  // Expects exactly one waiting save and takes it off the list, so the next call waits for a new
  // one. Two saves at once would fail the poll.
  const waitForSave = async () => {
    await expect.poll(() => saves.length).toBe(1);
    return saves.pop()!;
  };
  return waitForSave;
}

async function openScreen(title: string, more?: Partial<BookRecord>) {
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  onTestFinished(() => {
    root.unmount();
    delete window.DesktopBridge;
  });
  const show = async (id: string) => {
    const docxBuffer = await docxWith(id);
    // Commits the render before the wait begins, so that the poll looks at the new book.
    flushSync(() =>
      root.render(
        <ManuscriptViewerLite
          book={{ id, title: id, ...more }}
          docxBuffer={docxBuffer}
          isRecovered={false}
          token="a token"
          userEmail="ruth@example.org"
          user={{ email: "ruth@example.org" }}
          onLogout={ignore}
          onBackToBookshelf={ignore}
          onBookUpdated={ignore}
          onUserRefresh={ignore}
        />,
      ),
    );
    await seeText(id);
  };
  await show(title);
  return show;
}

const seeText = (text: string) =>
  expect
    .poll(() => document.querySelector(".layout-page")?.textContent, { timeout: 30_000 })
    .toBe(text);
/**
 * Drops the tags of the main document part, which leaves the bare text.
 */
const textIn = async (docx: ArrayBuffer) =>
  (await (await DocxArchive.open(docx)).read("word/document.xml"))?.replace(/<[^>]+>/g, "").trim();

const save = page.getByRole("button", { name: "Save", exact: true });
const nothingToSave = page.getByTitle("No unsaved changes", { exact: true });
const unsaved = page.getByTitle("Unsaved changes", { exact: true });

test("what is written while a file is saved stays, and stays unsaved", async () => {
  const waitForSave = holdSaves();
  const show = await openScreen("First");
  await expect.element(nothingToSave).toBeDisabled();
  await userEvent.keyboard("My ");
  await save.click();
  const early = await waitForSave();
  await expect.element(page.getByRole("button", { name: "Saving…" })).toBeDisabled();
  // Typed while the first save is still unanswered: it must appear on the page but not in the
  // bytes already handed over, which hold "My First".
  await userEvent.keyboard("very ");
  await seeText("My very First");
  early.answer({ saved: true, path: "/home/ruth/a.docx" });
  expect(await textIn(early.bytes)).toBe("My First");
  // The path is split after its last slash, into the folder "/home/ruth/" and the name "a.docx".
  const place = page.getByText("“a.docx” saved in /home/ruth/");
  await expect.element(place).toBeVisible();
  await save.click();

  const refused = await waitForSave();
  // A null path means nothing was written: the earlier status was cleared when this save began, no
  // new one follows, and the text stays unsaved.
  refused.answer({ saved: false, path: null });
  await expect.element(place).not.toBeInTheDocument();
  await expect.element(unsaved).toBeInTheDocument();
  await save.click();
  const last = await waitForSave();
  last.answer({ saved: true, path: "a.docx" });
  await expect.element(unsaved).not.toBeInTheDocument();
  await expect.element(nothingToSave).toBeDisabled();
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
  expect(await textIn(last.bytes)).toBe("My very First");
  await seeText("My very First");

  // An answer that comes when another book is open says nothing of that one.
  await userEvent.keyboard("own ");
  await save.click();
  const late = await waitForSave();
  await show("Second");
  await userEvent.keyboard("A ");
  await expect.element(unsaved).toBeVisible();
  late.answer({ saved: true, path: "a.docx" });
  // The count of saves under way belongs to the screen and not to the book, so this click has to
  // wait until the late answer is in and the button is called "Save" again.
  await save.click();
  expect(await textIn((await waitForSave()).bytes)).toBe("A Second");
  // The save of the second book is never answered, so its text must still count as unsaved,
  // whatever the late answer for the first book said.
  await expect.element(unsaved).toBeVisible();
});

test("Escape ends focus mode while the author writes", async () => {
  await openScreen("First");
  const bar = page.getByRole("heading", { name: "First" });
  await page.getByRole("button", { name: "Focus Mode" }).click();
  await expect.element(bar).not.toBeInTheDocument();
  await expect.element(page.getByRole("complementary")).not.toBeInTheDocument();
  // Nothing clicks into the text first: the button that started focus mode must have left the
  // keyboard with the editor.
  await userEvent.keyboard("My {Escape}");
  await expect.element(bar).toBeVisible();
  await seeText("My First");
});

test("spelling is said to be checked only while it is", async () => {
  await openScreen("First");
  const spelling = page.getByTestId("spell-check-pause");
  // Each click goes one step on: Off is switched on, On is paused and Paused goes on again, so the
  // loop ends at On.
  for (const state of ["Off", "On", "Paused"]) {
    await expect.element(spelling).toHaveTextContent(`Spell: ${state}`);
    await spelling.click();
  }
  await expect.element(spelling).toHaveTextContent("Spell: On");
  await page.getByRole("button", { name: "Toggle analysis overlays panel" }).click();
  await page.getByText("Spell Check", { exact: true }).click();
  await expect.element(spelling).toHaveTextContent("Spell: Off");
});

test("a world map that can't be drawn leaves the text on the screen", async () => {
  const worldMap = { nodes: [{ id: "1", name: "Harrow Quay" }] };
  await openScreen("First", { manuscriptAnalysis: { worldMap } });
  await userEvent.keyboard("My ");
  await page.getByRole("button", { name: "World Map" }).click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("Something went wrong");
  await seeText("My First");
  // The boundary closed the map when it failed, so trying again draws the layers without it and
  // the alert goes.
  await page.getByRole("button", { name: "Try Again" }).click();
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
});
