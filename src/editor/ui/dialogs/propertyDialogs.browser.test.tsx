/*
 * Drives the property dialogs in a browser through labels, roles and keys, and compares what they
 * hand to two shared mocks. Each test opens one dialog, changes some fields and applies them. As
 * the mocks do not change isOpen, a dialog stays open after it has asked to be closed, which lets
 * one test apply more than once.
 */
import "../../../ui/theme.css";
import type { ReactNode } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { openRoot } from "../../../ui/rootFixture";
import { FootnotePropertiesDialog } from "./FootnotePropertiesDialog";
import { ImagePositionDialog } from "./ImagePositionDialog";
import { ImagePropertiesDialog } from "./ImagePropertiesDialog";
import { TablePropertiesDialog } from "./TablePropertiesDialog";

const onApply = vi.fn<(...properties: unknown[]) => void>();
const onClose = vi.fn<() => void>();
const dialog = { isOpen: true, onApply, onClose };
// The mocks are shared, so calls of an earlier test would spoil the exact counts and lists below.
beforeEach(() => {
  onApply.mockClear();
  onClose.mockClear();
});

async function open(content: ReactNode) {
  const { root } = await openRoot();
  root.render(content);
  await expect.element(page.getByRole("dialog")).toBeVisible();
}

/** Picks an entry of a field with a list. */
async function choose(field: string, entry: string, index = 0) {
  // Several fields can bear one name; the index picks among them, the first by default.
  await page.getByRole("combobox", { name: field }).nth(index).click();
  await page.getByRole("option", { name: entry, exact: true }).click();
}

test("notes: what is no entry comes back as it was, and a number that is none as 1", async () => {
  await open(
    <FootnotePropertiesDialog {...dialog} footnotePr={{ position: "docEnd", numStart: 3 }} />,
  );
  await choose("Number format", "i, ii, iii, ...");
  await page.getByLabelText("Start at").first().fill("");
  await userEvent.keyboard("{Enter}");
  // The emptied number is expected as 1, and the restart that was not given as "continuous".
  const continuous = { numStart: 1, numRestart: "continuous" };
  expect(onApply.mock.calls).toEqual([
    [
      { position: "docEnd", numFmt: "lowerRoman", ...continuous },
      { position: "docEnd", numFmt: "lowerRoman", ...continuous },
    ],
  ]);
  expect(onClose).toHaveBeenCalledOnce();
});

test("a picture's place: only the value of the chosen kind is handed back", async () => {
  const vertical = { relativeTo: "topMargin" };
  await open(
    <ImagePositionDialog {...dialog} currentData={{ horizontal: { posOffset: 0 }, vertical }} />,
  );
  await page.getByLabelText("Offset (px)").fill("-12.5");
  await page.getByLabelText("Bottom").fill("");
  await userEvent.keyboard("{Enter}");
  // Horizontal has an offset and so no align; vertical had neither and gets "top". The emptied
  // distance comes back as 0.
  expect(onApply).toHaveBeenCalledWith({
    horizontal: { relativeTo: "column", posOffset: -12.5 },
    vertical: { relativeTo: "topMargin", align: "top" },
    distTop: 0,
    distBottom: 0,
    distLeft: 0,
    distRight: 0,
  });
});

test("a picture: its text is written at once, and Enter applies it", async () => {
  await open(<ImagePropertiesDialog {...dialog} currentData={{ borderWidth: 2 }} />);
  // Nothing is clicked first, so this holds only if the text area has the focus on opening.
  // Shift+Enter must write a line break and not apply.
  await userEvent.keyboard("A bell{Shift>}{Enter}{/Shift}in a tower");
  // This is not "#" and six digits, so borderColor is missing from the result below.
  await page.getByLabelText("Color", { exact: true }).fill("red");
  await page.getByLabelText("Alt Text").click();
  await userEvent.keyboard("{Enter}");
  expect(onApply).toHaveBeenCalledWith({
    alt: "A bell\nin a tower",
    borderWidth: 2,
    borderStyle: "solid",
  });
});

test("a table: Enter on a button does what the button says", async () => {
  await open(
    <TablePropertiesDialog {...dialog} currentProps={{ width: 9000, widthType: "dxa" }} />,
  );
  const pressEnterOn = (name: string) => {
    page.getByRole("button", { name }).element().focus();
    return userEvent.keyboard("{Enter}");
  };
  await pressEnterOn("Cancel");
  // Cancel must close without applying, although Enter in a field applies.
  expect([onClose.mock.calls.length, onApply.mock.calls.length]).toEqual([1, 0]);

  await choose("Width type", "Percentage");
  await page.getByRole("spinbutton", { name: "Width" }).fill("2500.4");
  await userEvent.keyboard("{Enter}");
  // The width of 2500.4 is still in the fields, yet the automatic type hands back null.
  await choose("Width type", "Auto");
  await pressEnterOn("Apply");
  expect(onApply.mock.calls).toEqual([
    [{ width: 2500, widthType: "pct", justification: "left" }],
    [{ width: null, widthType: "auto", justification: "left" }],
  ]);
});
