/*
 * Checks two habits of a Mac in a browser that reports that platform: keys pressed with the
 * command key, which are sent to the off-screen text, and a mouse press with Control, which is
 * sent to the painted letters. What `show` gives back is compared as one string, with a bar for
 * the caret and brackets around selected text.
 */
import { expect, test, vi } from "vitest";
import { singletonManager } from "../../schema/schema";
import { p, show } from "../../schema/testDocs";
import { drawOverlays, openPages } from "../pagesFixture";

// Hoisted, this runs before the imports are loaded, so a module that reads the platform while it
// loads already sees the Mac.
vi.hoisted(() => Object.defineProperty(navigator, "platform", { value: "MacIntel" }));

/** Two painted lines. */
const WRAPPED = `${"n".repeat(30)} ${"m".repeat(30)}`;

// The second line begins at position 32: 1 for the start of the paragraph, then 30 letters and a
// space. From 40, Backspace takes the 8 letters back to there and leaves 22; from 32 nothing of
// that line is before the caret, and the text stays whole.
test.each([
  ["ArrowLeft", 40, `${"n".repeat(30)} |${"m".repeat(30)}`],
  ["ArrowRight", 5, `${"n".repeat(30)} |${"m".repeat(30)}`],
  ["Backspace", 40, `${"n".repeat(30)} |${"m".repeat(22)}`],
  ["Backspace", 32, `${"n".repeat(30)} |${"m".repeat(30)}`],
])("the command key with %s goes by the painted line", async (key, pos, expected) => {
  const editor = await openPages([p({}, WRAPPED)], { extensionManager: singletonManager });
  editor.setSelection(pos);
  const event = new KeyboardEvent("keydown", {
    key,
    metaKey: true,
    bubbles: true,
    cancelable: true,
  });
  editor.getView()?.dom.dispatchEvent(event);
  expect(event.defaultPrevented).toBe(true);
  expect(show(editor.getState())).toBe(expected);
});

test("a press with Control is a right click, which leaves the selected words alone", async () => {
  const editor = await openPages([p({}, "one two")]);
  editor.setSelection(1, 4);
  const letters = document.querySelector(".layout-run-text")!;
  const { left, top } = letters.getBoundingClientRect();
  const press = { clientX: left + 5, clientY: top + 5, ctrlKey: true, bubbles: true };
  letters.dispatchEvent(new MouseEvent("mousedown", press));
  await drawOverlays();
  expect(show(editor.getState())).toBe("[one] two");
});
