import { EditorView } from "prosemirror-view";
import { expect, onTestFinished, test } from "vitest";
import { userEvent } from "vitest/browser";
import { editingProps } from "../editingProps";
import { schema } from "../schema";
import { p, stateOf } from "../testDocs";

/** Each mark with a value of its own for everything that it can say. The number of a note goes as a whole. */
const MARKS = Object.values(schema.marks)
  .filter(({ name }) => name !== "footnoteRef")
  .map(({ name, spec }) =>
    schema.mark(name, Object.fromEntries(Object.keys(spec.attrs ?? {}).map((key) => [key, key]))),
  );

test.each([
  ["ab|c", "{Backspace}", "ac"],
  ["ab|c", "{Delete}", "ab"],
  ["ab|c", "{Control>}{Backspace}{/Control}", "c"],
  ["ab😀|c", "{Backspace}", "abc"],
])("in %s %s leaves all that the other letters have", async (text, keys, left) => {
  for (const mark of MARKS) {
    const state = stateOf(p({}, schema.text(text, [mark])));
    const view = new EditorView(document.body, { ...editingProps, state });
    onTestFinished(() => view.destroy());
    view.focus();
    await userEvent.keyboard(keys);
    expect(view.state.doc.firstChild?.children).toEqual([schema.text(left, [mark])]);
  }
});
