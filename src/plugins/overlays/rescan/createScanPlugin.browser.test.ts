/*
 * Runs the scan plug-in in a real editor view and decides by hand when each scan is answered.
 * Edits and meta transactions make the state stale, the plug-in's timer then calls rescan, and the
 * test resolves the recorded promises early, late or out of order. What counts is which answers
 * reach the state and how many scans were started.
 */
import type { Node } from "prosemirror-model";
import { PluginKey } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, onTestFinished, test } from "vitest";
import { stateOf } from "../../../editor/schema/testDocs";
import { createScanPlugin, NOTHING_SCANNED } from "./createScanPlugin";
import type { RescanState } from "./deferredRescan";

interface FoundState extends RescanState {
  input: string;
  found: string;
  selected: string;
}

const key = new PluginKey<FoundState>("found");

/** A view whose plug-in scans when the test says so. */
function openView() {
  // In the order the scans were started; each stays open until its answer is called, so a later
  // one can be answered first.
  const scans: { doc: Node; input: string; answer: (found: string) => void }[] = [];
  const plugin = createScanPlugin<FoundState>({
    key,
    initial: { ...NOTHING_SCANNED, input: "a", found: "", selected: "" },
    isOn: ({ input }) => input !== "",
    readInput: ({ input }) => input,
    rescan: (doc, { input }) =>
      new Promise((resolve) => {
        scans.push({ doc, input, answer: (found) => resolve({ found }) });
      }),
    // Writes the text of the document it is given into the selection, which shows whether that was
    // the scanned one or the current one.
    followSelection: ({ selected }, doc) => ({ selected: `${selected} in ${doc.textContent}` }),
    delayMs: 20,
  });
  const state = stateOf("One").reconfigure({ plugins: [plugin] });
  const view = new EditorView(null, { state });
  // Destroying the view also clears the timer, so no scan starts after the test.
  onTestFinished(() => view.destroy());
  const write = () => view.dispatch(view.state.tr.insertText("x", 1));
  const scanned = (count: number) => expect.poll(() => scans.length).toBe(count);
  return { view, scans, write, scanned, read: () => key.getState(view.state) };
}

test("a result belongs to the text that was scanned, and what was written since is scanned next", async () => {
  const { view, scans, write, scanned, read } = openView();
  write();
  await scanned(1);
  // The first scan is still open: its answer will hold for xOne, while the view already has xxOne.
  write();
  view.dispatch(view.state.tr.setMeta(key, { selected: "one" }));
  scans[0]?.answer("first");
  await expect.poll(() => read()?.found).toBe("first");
  // The selection was made during the scan and is kept, but placed in the scanned text;
  // needsRescan stays true because itemsDoc is not the current document.
  expect(read()).toMatchObject({ needsRescan: true, selected: "one in xOne" });
  expect(read()?.itemsDoc).toBe(scans[0]?.doc);

  await scanned(2);
  write();
  // The third scan starts while the second is unanswered, which makes the second outdated whatever
  // it finds.
  await scanned(3);
  scans[2]?.answer("third");
  await expect.poll(() => read()?.found).toBe("third");
  scans[1]?.answer("second"); // too late
  // Longer than the delay of 20 ms, so a scan that was still due would show up in the count.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(read()).toMatchObject({ found: "third", needsRescan: false });
  expect(read()?.itemsDoc).toBe(view.state.doc);
  expect(scans.length).toBe(3);
});

test("what was looked for before is not shown for what is looked for now", async () => {
  const { view, scans, write, scanned, read } = openView();
  write();
  await scanned(1);
  // A changed input is scanned without the typing delay, and the open scan for "a" is dropped when
  // it answers.
  view.dispatch(view.state.tr.setMeta(key, { input: "b" }));
  scans[0]?.answer("of a");
  await scanned(2);
  expect([read()?.found, scans[1]?.input]).toEqual(["", "b"]);
  view.dispatch(view.state.tr.setMeta(key, { input: "" }));
  scans[1]?.answer("of b");
  // isOn is false by now, so this change does not mark the state as stale and no third scan
  // follows.
  write();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect([read()?.found, scans.length]).toEqual(["", 2]);
});
