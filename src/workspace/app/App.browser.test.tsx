import "../../ui/theme.css";
import axe from "axe-core";
import { createRoot } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { createBlankDocx } from "../../services/blankDocx";
import type { DesktopBridge } from "../../services/desktopBridge";
import { App } from "./App";
import { servePage } from "./pageServiceFixture";

/** What the shell tells the page. */
let openPath: (path: string) => void;
let followLink: (link: string) => void;
let close: () => void;

// The bridge has to be on `window` before the first render, so that what looks for it while
// mounting finds it.
beforeEach(async () => {
  await page.viewport(1400, 900);
  for (const channel of ["debug", "log", "info", "warn"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  const buffer = new Uint8Array(await createBlankDocx());
  const bridge: Partial<DesktopBridge> = {
    getToken: async () => null,
    setToken: async () => {},
    clearToken: async () => {},
    // A path with "damaged" in it answers null, as an unreadable file does. Other paths give the
    // same blank document under the same name, whatever the path says.
    readFilePath: async (path) =>
      path.includes("damaged") ? null : { name: "my_second--book.docx", buffer },
    // Keeps the listener for the test to call; `openPath` is undefined until the application has
    // registered one.
    onOpenWithFile: (listener) => {
      openPath = listener;
      return () => {};
    },
    onQuilldeskUrl: (listener) => {
      followLink = listener;
      return () => {};
    },
  };
  window.DesktopBridge = bridge;
  const box = document.body.appendChild(document.createElement("div"));
  const root = createRoot(box);
  close = () => {
    root.unmount();
    box.remove();
  };
  root.render(<App />);
});

// Unmounts first, while the bridge and the stubbed globals are still there for whatever runs on
// cleanup.
afterEach(() => {
  close();
  delete window.DesktopBridge;
  vi.unstubAllGlobals();
});

// Leaves the book directly after typing, with no wait for a save, so the text survives only if
// leaving itself keeps it.
test("what is written right before a book is left is there when it is opened again", async () => {
  await servePage();
  await signIn();
  await page.getByRole("button", { name: "New" }).click();
  await userEvent.keyboard("Tides{Enter}");
  await write("First words");
  await page.getByRole("button", { name: "Bookshelf" }).click();
  await page.getByRole("rowheader", { name: "Tides" }).click();
  await shownText().toContain("First words");

  // One that can't be read leaves it open, and is named there.
  openPath("/somewhere/damaged.docx");
  await expect.element(page.getByRole("alert")).toHaveTextContent("“damaged.docx”: Could not read");
  await page.getByRole("button", { name: "Dismiss" }).click();

  // A file that the system hands over takes the place of the book.
  await write("and more. ");
  // The title is made from the file's name: "my_second--book.docx" becomes "my second book".
  openPath("/somewhere/my_second--book.docx");
  await expect.element(page.getByRole("heading", { name: "my second book" })).toBeVisible();
  await write("A second start");
  // Capitals in the scheme and in "Book", and a query after the id, must not keep the link from
  // finding "Tides". The words come out as "and more. First words" because the second `write`
  // clicked in front of the first text.
  followLink("QUILLDESK://Book/Tides?from=mail");
  await shownText().toContain("and more. First words");
  // It has not changed since: it is the same book.
  openPath("/somewhere/my_second--book.docx");
  await shownText().toContain("A second start");
});

test("the books are on the shelf before the service has told how each was analysed", async () => {
  await servePage("Tides");
  const { fetch } = window;
  // Requests for a status get a promise that never settles, and the others go to the `fetch` taken
  // just before. A shelf that waited for a status would never show its rows.
  vi.stubGlobal("fetch", (url: string, init?: RequestInit) =>
    url.endsWith("/status") ? new Promise(() => {}) : fetch(url, init),
  );
  await signIn();
  await expect.element(page.getByRole("rowheader", { name: "Tides" })).toBeVisible();
});

test("a link waits until the author has signed in", async () => {
  await servePage("Tides", "What / when?");
  // Three links arrive before there is a session, and the last one that names a book is opened.
  // The one with "books" is not such a link. The last id contains a slash and a question mark,
  // which have to travel escaped and be decoded again.
  followLink("quilldesk://book/Tides");
  followLink("quilldesk://books/Tides");
  followLink("quilldesk://book/What%20%2F%20when%3F");
  await signIn();
  await expect.element(page.getByRole("heading", { name: "What / when?" })).toBeVisible();
});

test("a book is written and commented on by keyboard alone", async () => {
  await servePage("Tides");
  const hasFocus = (name: RegExp) =>
    expect.element(page.getByRole("button", { name })).toHaveFocus();
  // Looks at the focused element's class, since the editor's text area is the one that carries
  // "ProseMirror". Loading a book can be slow, hence the long limit.
  const hasTextFocus = () =>
    expect
      .poll(() => document.activeElement?.className, { timeout: 20_000 })
      .toMatch("ProseMirror");

  await expect.element(page.getByRole("textbox", { name: "Email" })).toHaveFocus();
  await userEvent.keyboard("ruth@example.org{Tab}a lamp{Enter}");
  await hasFocus(/Open Tides/);
  await userEvent.keyboard("{Enter}");
  await hasTextFocus();
  // Control, Shift and the left arrow select the last word, "tide", and the button for comments
  // appears for that selection.
  await userEvent.keyboard("One tide{Control>}{Shift>}{ArrowLeft}{/Shift}{/Control}");
  await expect.element(page.getByRole("button", { name: "Add comment" })).toBeVisible();
  await userEvent.keyboard("{F6}");
  await hasFocus(/Add comment/);
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("textbox", { name: "New comment" })).toHaveFocus();
  await userEvent.keyboard("Or two?{Enter}");
  await hasTextFocus();

  // Past the whole toolbar and back.
  await userEvent.keyboard("{Shift>}{F6}{/Shift}{End}");
  await hasFocus(/Clipboard History/);
  await userEvent.keyboard("{Tab}");
  await hasTextFocus();
  // Opens the context menu and reaches an entry by counted arrows, so a change in the menu's order
  // can break this step. The expected text is "Two tides" alone, which means that the entry has to
  // leave the whole text selected for the typing to replace.
  await userEvent.keyboard("{Shift>}{F10}{/Shift}{ArrowUp}{ArrowUp}{ArrowUp}{Enter}Two tides");
  await shownText().toMatch(/^Two tides$/);

  // What had the keyboard is gone: the next letters are for the text.
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard("!");
  await shownText().toMatch(/^Two tides!$/);
});

test("every screen has names for what is on it, and colours that can be read", async () => {
  await servePage("Tides");
  // Can be called again after each change of the screen. It waits for running animations, also for
  // those that are cancelled, and then lists the rule and the HTML of each violation, so that a
  // failing test names the element.
  const expectNoBarriers = async () => {
    // A colour on its way to another one is none.
    await Promise.allSettled(document.getAnimations().map(({ finished }) => finished));
    const { violations } = await axe.run(
      { exclude: ".docx-font-size__field" }, // shows its value, which is not its name
      { rules: { region: { enabled: false } } }, // what floats stands outside of the page's parts
    );
    const barriers = violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => [id, html]));
    expect(barriers).toEqual([]);
  };
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await expect.element(page.getByRole("textbox", { name: "Email" })).toBeVisible();
  await expectNoBarriers();
  await signIn();
  await expect.element(page.getByRole("rowheader", { name: "Tides" })).toBeVisible();
  await expectNoBarriers();
  await page.getByRole("rowheader", { name: "Tides" }).click();
  // Control+A leaves the text selected, so what shows only for a selection is checked too.
  await write("One tide{Control>}a{/Control}");
  await press("Find");
  await expect.poll(() => document.querySelector(".stats-bar--loading")).toBeNull();
  // "default" comes last, so the dialogs below are checked in that theme.
  for (const theme of ["dark", "light", "default"]) {
    document.documentElement.dataset.theme = theme;
    await expectNoBarriers();
  }
  for (const dialog of ["Goals", "Feedback", "Page Setup", "Settings"]) {
    await press(dialog);
    await expect.element(page.getByRole("dialog").last()).toBeVisible();
    await expectNoBarriers();
    // Takes the last match, because buttons of the same name may stand earlier in the page than
    // those of the dialog just opened.
    await page
      .getByRole("button", { name: /^(Close|Cancel)$/ })
      .last()
      .click();
  }
});

/**
 * Enter submits the form from the password field. It returns without waiting for the next screen,
 * so callers have to wait for what they need.
 */
async function signIn() {
  await page.getByRole("textbox", { name: "Email" }).fill("ruth@example.org");
  await page.getByLabelText("Password", { exact: true }).fill("a lamp");
  await userEvent.keyboard("{Enter}");
}

/**
 * Gives a polling assertion, which does nothing unless it is awaited with a matcher. The text is
 * undefined while no page is laid out.
 */
const shownText = () =>
  expect.poll(() => document.querySelector(".layout-page")?.textContent, { timeout: 20_000 });

/**
 * Waits for the first page, without which the lookup below would find null, then clicks near its
 * top left corner to place the caret. In a short text the new words therefore land at the front.
 */
async function write(text: string) {
  await shownText().toBeDefined();
  const shown = page.elementLocator(document.querySelector(".layout-page")!);
  await shown.click({ position: { x: 90, y: 100 } });
  await userEvent.keyboard(text);
}
