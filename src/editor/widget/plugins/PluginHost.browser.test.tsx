/*
 * Runs the host around a real editor in a browser, with one plug-in that measures the text and one
 * that throws. The single test goes through a whole life: first painting, unfolding a panel,
 * selecting from it, typing, switching off and on again. Each step waits for what the author would
 * see, as states and paintings arrive later than the call that causes them.
 */
import { Plugin, PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { createRef } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { makeDocx } from "../../../model/read/docxFixture";
import { openRoot } from "../../../ui/rootFixture";
import { DocxEditor } from "../DocxEditor";
import { paragraph } from "../widgetFixture";
import type { EditorPlugin } from "./EditorPlugin";
import { PluginHost, type PluginHostHandle } from "./PluginHost";

/**
 * Shared by two different plug-in instances below. ProseMirror refuses a state with two such
 * instances, so the editor only starts if the host merges them.
 */
const key = new PluginKey("length");

/** Shows how long the text is: as an overlay on the pages and in a panel. */
const lengthPlugin: EditorPlugin<number> = {
  id: "length",
  name: "Length",
  editingPlugins: [new Plugin({ key })],
  // Differs from the length of the text, so that a state begun anew can be told from one that was
  // kept.
  initialize: () => 0,
  onStateChange: ({ state }) => state.doc.textContent.length,
  renderOverlay: (_context, length) => <b>{length} on the page</b>,
  // Both ends lie outside the text and in reverse order, to try the limits of `selectRange`.
  Panel: ({ pluginState, selectRange }) => (
    <button type="button" onClick={() => selectRange(99, -1)}>
      {pluginState} letters
    </button>
  ),
  panelConfig: { defaultCollapsed: true },
};

const brokenPlugin: EditorPlugin = {
  id: "broken",
  name: "Broken",
  editingPlugins: [new Plugin({ key })],
  onStateChange: () => {
    throw new Error("A stale position");
  },
  renderOverlay: () => {
    throw new Error("A stale position");
  },
};

test("plug-ins follow the text in panels and overlays, and a broken one harms nobody", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const { root } = await openRoot(1200);
  const host = createRef<PluginHostHandle>();
  const onEditorViewReady = vi.fn<(view: EditorView) => void>();
  const documentBuffer = (await makeDocx(paragraph("road"))).buffer;
  const show = (plugins: EditorPlugin[]) =>
    root.render(
      <PluginHost ref={host} plugins={plugins} backgroundPlugins={[lengthPlugin]}>
        <DocxEditor documentBuffer={documentBuffer} onEditorViewReady={onEditorViewReady} />
      </PluginHost>,
    );
  // The broken one comes first, so its errors happen before the other one's turn.
  show([brokenPlugin, lengthPlugin]);
  await expect.element(page.getByText("4 on the page"), { timeout: 30_000 }).toBeVisible();
  await page.getByRole("button", { name: "Show Length" }).click();
  await page.getByText("4 letters").click();
  const { selection } = host.current!.getEditorView()!.state;
  // The letters of "road" stand between positions 1 and 5. The anchor is the greater one because
  // the range was given backwards.
  expect([selection.anchor, selection.head]).toEqual([5, 1]);
  // Replaces the selected word; with the space these are 8 characters.
  await userEvent.keyboard("long way");
  await expect.element(page.getByText("8 letters")).toBeVisible();
  await expect.element(page.getByText("8 on the page")).toBeVisible();
  // The host puts its own function in place of this one, so the call shows that reports are passed
  // on.
  expect(onEditorViewReady).toHaveBeenLastCalledWith(host.current!.getEditorView());

  // A plug-in that was switched off begins anew, and with its panel unfolded.
  await page.getByRole("button", { name: "Hide Length" }).click();
  show([brokenPlugin]);
  // Waits until the list without the plug-in is really on the screen, as React may fuse two
  // renders in a row into one.
  await expect.poll(() => page.getByText("on the page").query()).toBeNull();
  show([brokenPlugin, lengthPlugin]);
  await expect.element(page.getByText("0 letters")).toBeVisible();
});
