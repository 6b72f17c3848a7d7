/*
 * Mounts the popups, dialogs, windows and buttons in a real browser page and drives them with
 * mouse and keys, to check where focus, text selection and open popups end up. All but one test go
 * through render, which puts the content beside a textarea, selects its one word and hands back a
 * check that this is still so. Commands in the fixtures call the shared mock run, whose list of
 * calls then shows what ran and in which order. What was drawn goes away through openRoot when a
 * test ends.
 */
import "./theme.css";
import { type ReactNode, useState } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { Button } from "./Button";
import { Dialog } from "./Dialog";
import { FloatingWindow } from "./FloatingWindow";
import { MenuDropdown } from "./menu/MenuDropdown";
import { openRoot } from "./rootFixture";
import { Slider } from "./Slider";
import { Switch } from "./Switch";
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from "./select/Select";
import { SelectField } from "./select/SelectField";
import { TextField } from "./TextField";
import { IconGridDropdown } from "./toolbar/IconGridDropdown";

const run = vi.fn<(what: string) => void>();
// insertMenu and wrapGrid hold this same mock in each test, so without clearing, earlier calls
// would show up in the exact comparisons of run.mock.calls.
beforeEach(() => run.mockClear());

/** Beside some text in which a word is selected. */
async function render(content: ReactNode) {
  const { root } = await openRoot();
  root.render(
    <>
      {content}
      <textarea
        aria-label="Text"
        defaultValue="Bells"
        style={{ display: "block", marginTop: 300 }}
      />
    </>,
  );
  const text = page.getByRole("textbox", { name: "Text" });
  // The point lies within "Bells", so the double click both focuses the textarea and selects
  // offsets 0 to 5.
  await text.dblClick({ position: { x: 10, y: 10 } });
  return () => {
    const element = text.element() as HTMLTextAreaElement;
    const isSelected = element.selectionStart === 0 && element.selectionEnd === 5;
    // A textarea keeps its selection offsets after losing the focus, so the offsets alone would
    // not show that it still has the keyboard.
    return document.activeElement === element && isSelected;
  };
}

function FontSelect() {
  const [font, setFont] = useState("Georgia");
  return (
    <Select value={font} onValueChange={setFont}>
      <SelectTrigger aria-label="Font">
        <SelectValue />
      </SelectTrigger>
      <SelectContent>
        {["Arial", "Calibri", "Cambria", "Georgia"].map((name) => (
          <SelectItem key={name} value={name}>
            {name}
          </SelectItem>
        ))}
      </SelectContent>
    </Select>
  );
}

/**
 * Replaced on each click of Download, so that a test decides when the work ends; before a click it
 * does nothing.
 */
let finishDownload = () => {};

function Download() {
  const [isBusy, setIsBusy] = useState(false);
  const handleClick = () => {
    setIsBusy(true);
    finishDownload = () => setIsBusy(false);
  };
  return (
    <Button disabled={isBusy} onClick={handleClick}>
      {isBusy ? "Working…" : "Download"}
    </Button>
  );
}

const insertMenu = (
  <MenuDropdown
    label="Insert"
    items={[
      { label: "Image", disabled: true, onClick: () => run("image") },
      {
        label: "Table",
        submenuContent: (closeMenu) => (
          <Button
            onClick={() => {
              run("table");
              closeMenu();
            }}
          >
            3 × 2
          </Button>
        ),
      },
      { type: "separator" },
      { label: "Page break", onClick: () => run("break") },
    ]}
  />
);

/**
 * onSelect passes the value alone, so choosing Right is recorded as ["right"]; its button is found
 * by the test id "wrap-right".
 */
const wrapGrid = (
  <IconGridDropdown
    triggerIcon="wrap_text"
    tooltipContent="Wrap"
    testId="wrap"
    onSelect={run}
    options={[
      { value: "left", label: "Left", iconName: "format_image_left" },
      { value: "right", label: "Right", iconName: "format_image_right" },
    ]}
  />
);

test("the text keeps its selection while the mouse chooses from menus and lists", async () => {
  const hasSelection = await render(
    <>
      {insertMenu}
      {wrapGrid}
      <FontSelect />
    </>,
  );
  await page.getByRole("button", { name: "Insert" }).click();
  // force clicks without waiting for the item to be enabled, which Image never is.
  await page.getByRole("menuitem", { name: "Image" }).click({ force: true });
  expect(run).not.toHaveBeenCalled();
  await page.getByRole("menuitem", { name: "Table" }).hover();
  await page.getByRole("button", { name: "3 × 2" }).click();
  // query looks once and does not wait, so the menu must be gone as soon as the click is done.
  expect(page.getByRole("menu").query()).toBeNull();

  await page.getByTestId("wrap").click();
  await page.getByTestId("wrap-right").click();
  expect(run.mock.calls).toEqual([["table"], ["right"]]);

  await page.getByRole("combobox", { name: "Font" }).click();
  await page.getByRole("option", { name: "Arial" }).click();
  await expect.element(page.getByRole("combobox")).toHaveTextContent("Arial");
  expect(hasSelection()).toBe(true);
});

test("the keys belong to what is open, and the focus comes back", async () => {
  const hasSelection = await render(
    <>
      {insertMenu}
      <FontSelect />
    </>,
  );
  await page.getByRole("combobox", { name: "Font" }).click();
  // From Georgia, "c" wraps round to Calibri, "ca" stays there and "cam" moves to Cambria, which
  // Enter then chooses. The letters must follow each other within 500 ms to count as one word.
  await userEvent.keyboard("cam{Enter}");
  await expect.element(page.getByRole("combobox")).toHaveTextContent("Cambria");

  await page.getByRole("button", { name: "Insert" }).click();
  // The disabled Image is expected to count as a stop, so two steps down reach Table; the right
  // arrow enters its submenu and Enter presses 3 × 2.
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowRight}{Enter}");
  // Both ways lead to the last entry: up from a menu just opened, or End after a first step.
  for (const keys of ["{ArrowUp}", "{ArrowDown}{End}"]) {
    await page.getByRole("button", { name: "Insert" }).click();
    await userEvent.keyboard(`${keys}{Enter}`);
  }
  expect(run.mock.calls).toEqual([["table"], ["break"], ["break"]]);
  expect(hasSelection()).toBe(true);
});

test("the arrow keys reach all that is in a menu", async () => {
  const colors = (
    <div style={{ textAlign: "right" }}>
      <TextField aria-label="Color" style={{ width: 60 }} />
    </div>
  );
  const items = [
    { label: "Cut" },
    { label: "Color", customContent: colors },
    { label: "Paste", onClick: () => run("paste") },
  ];
  await render(<MenuDropdown label="Edit" items={items} />);
  await page.getByRole("button", { name: "Edit" }).click();
  // The first step lands on Cut, the second goes straight into the field inside the custom
  // content.
  await userEvent.keyboard("{ArrowDown}{ArrowDown}");
  await expect.element(page.getByRole("textbox", { name: "Color" })).toHaveFocus();
  await userEvent.keyboard("{ArrowDown}{Enter}");
  expect(run.mock.calls).toEqual([["paste"]]);
});

test("a press elsewhere, Escape and scrolling close a popup", async () => {
  const hasSelection = await render(
    <>
      {insertMenu}
      {wrapGrid}
    </>,
  );
  const open = () => page.getByRole("button", { name: "Insert" }).click();
  const isOpen = () => page.getByRole("menu").query() !== null;
  await open();
  await page.getByTestId("wrap").click();
  // One click does both: it closes the menu and opens the grid, whose popup has the role dialog.
  expect([isOpen(), page.getByRole("dialog").query() !== null]).toEqual([false, true]);
  await open();
  await userEvent.keyboard("{Escape}");
  expect([isOpen(), hasSelection()]).toEqual([false, true]);
  await open();
  await new Promise(requestAnimationFrame); // the text may still scroll to what gets the focus
  // An event made this way does not bubble, so a listener on an ancestor hears it only in the
  // capture phase.
  page.getByRole("textbox").element().dispatchEvent(new Event("scroll"));
  await expect.poll(isOpen).toBe(false);
});

test("a popup at the edge of the window stays inside it", async () => {
  await render(<div style={{ position: "fixed", right: 0, bottom: 0 }}>{insertMenu}</div>);
  await page.getByRole("button", { name: "Insert" }).click();
  const menu = page.getByRole("menu").element().getBoundingClientRect();
  const trigger = page.getByRole("button", { name: "Insert" }).element().getBoundingClientRect();
  expect(menu.right).toBeLessThanOrEqual(window.innerWidth);
  // With no room below the trigger, the menu has to stand wholly above it.
  expect(menu.bottom).toBeLessThanOrEqual(trigger.top);
});

/**
 * The dialog is mounted only while open. Submitting records "save" and leaves it open, which the
 * test needs in order to go on to the Kind field.
 */
function VersionDialog() {
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>Versions</Button>
      {isOpen && (
        <Dialog
          title="Versions"
          onClose={close}
          onSubmit={() => run("save")}
          actions={<Button onClick={close}>Cancel</Button>}
        >
          <TextField label="Name" />
          <SelectField
            label="Kind"
            value="draft"
            onChange={run}
            options={[
              { value: "draft", label: "Draft" },
              { value: "final", label: "Final" },
            ]}
          />
        </Dialog>
      )}
    </>
  );
}

test("a dialog takes the focus and gives it back; Enter does what the focused part says", async () => {
  await render(<VersionDialog />);
  const opener = page.getByRole("button", { name: "Versions" });
  const dialog = page.getByRole("dialog");
  await opener.click();
  await expect.element(page.getByRole("textbox", { name: "Name" })).toHaveFocus();
  await userEvent.keyboard("Fourth draft{Enter}");
  await page.getByRole("combobox", { name: "Kind" }).click();
  await userEvent.keyboard("{Escape}");
  await expect.element(dialog).toBeVisible(); // Escape was for the list.
  // Pressing the mouse on Kind had focused its trigger, so Tab goes on from there to a button,
  // which Enter presses.
  await userEvent.keyboard("{Tab}{Enter}");
  expect(dialog.query()).toBeNull();
  await expect.element(opener).toHaveFocus();
  // A single entry shows that the Enter on the button saved nothing and that the closed list
  // reported no choice.
  expect(run.mock.calls).toEqual([["save"]]);

  await opener.click();
  await userEvent.keyboard("{Escape}");
  expect(dialog.query()).toBeNull();
});

function Clippings() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>Clippings</Button>
      {isOpen && (
        <FloatingWindow
          title="Clippings"
          closeLabel="Close"
          style={{ top: 0, left: 200, width: 200 }}
          onClose={() => setOpen(false)}
        >
          <p>Three</p>
          <Slider aria-label="Size" value={1} min={1} max={9} onChange={() => run("size")} />
          <label htmlFor="recording">Record</label>
          <Switch id="recording" checked={false} onChange={() => run("record")} />
        </FloatingWindow>
      )}
    </>
  );
}

/**
 * The button fills the window, so the second click of a double click on Close would land on it.
 */
function DialogOverButton() {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <Button
        style={{ position: "fixed", inset: 0, width: "100%", height: "100%" }}
        onClick={() => run("log out")}
      >
        Log out
      </Button>
      {isOpen && <Dialog title="Map" onClose={() => setIsOpen(false)} />}
    </>
  );
}

test("a double click that closes a dialog presses nothing below it", async () => {
  // render would double-click its textarea, which the button covers here, so the root is used
  // directly.
  const { root } = await openRoot();
  root.render(<DialogOverButton />);
  await page.getByRole("button", { name: "Close" }).dblClick();
  expect(run).not.toHaveBeenCalled();
  // The protection from the double click must not outlast it: a later click counts.
  await page.getByRole("button", { name: "Log out" }).click();
  expect(run).toHaveBeenCalledOnce();
});

test("a window that a key has opened takes the next keys, and gives them back", async () => {
  await render(<Clippings />);
  const button = page.getByRole("button", { name: "Clippings" });
  (button.element() as HTMLElement).focus();
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("button", { name: "Close" })).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  await expect.element(button).toHaveFocus();
});

test("the text keeps the keyboard while the mouse is busy in a window", async () => {
  const hasSelection = await render(<Clippings />);
  await page.getByRole("button", { name: "Clippings" }).click();
  const text = page.getByRole("textbox").element() as HTMLElement;
  // Puts the focus in the text for certain, so that what follows depends only on the clicks inside
  // the window.
  text.focus();
  await page.getByRole("slider").click();
  await page.getByText("Record").click();
  await page.getByText("Three").click();
  await expect.poll(hasSelection).toBe(true);
  expect(run.mock.calls).toEqual([["size"], ["record"]]);

  await page.getByText("Three").dblClick({ position: { x: 10, y: 10 } });
  expect(String(getSelection())).toBe("Three");
  await userEvent.keyboard("Keys");
  // "Keys" replaces "Bells" whole because that word was still selected in the textarea.
  await expect.element(page.getByRole("textbox")).toHaveValue("Keys");
});

test("a button that is switched off while it works has the keyboard again", async () => {
  await render(<Download />);
  (page.getByRole("button").element() as HTMLElement).focus();
  await userEvent.keyboard("{Enter}");
  // Waiting for the busy label makes sure that the click has replaced finishDownload before it is
  // called.
  await expect.element(page.getByRole("button", { name: "Working…" })).not.toHaveFocus();
  finishDownload();
  // The focus returns to the button, not to the textarea that is also on the page.
  await expect.element(page.getByRole("button", { name: "Download" })).toHaveFocus();
});
