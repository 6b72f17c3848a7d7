/*
 * Checks how plain text replaces a selection: where it is cut into paragraphs, which formatting it
 * gets and where the caret ends. In the strings `|` is the caret, `[` and `]` are the ends of a
 * selection, and a slash parts paragraphs.
 */
import { expect, test } from "vitest";
import { marked, p, show, stateOf } from "../../schema/testDocs";
import { insertPlainText } from "./insertPlainText";

// Empty lines vanish where they part all paragraphs; beside single line ends, one stays as an
// empty paragraph.
test.each([
  ["a word", "x", "ax|b"],
  ["a tab", "x\ty", "axtab()y|b"],
  ["an end of line", "x\r\n", "ax / |b"],
  ["paragraphs parted by empty lines", "x\n\ny\n\nz", "ax / y / z|b"],
  ["an empty line between two scenes", "w\nx\n\ny\nz", "aw / x /  / y / z|b"],
])("%s in plain text joins the text at the caret", (_what, text, expected) => {
  const state = stateOf("a|b");
  expect(show(state.apply(insertPlainText(state, text)))).toBe(expected);
});

test.each([
  ["an empty heading", [p({ defaultTextFormatting: { bold: true } }, "|")]],
  ["a heading at whose end the selection begins", [p({}, marked("a[", { bold: {} })), "b]c"]],
])("plain text in %s looks like a heading", (_where, blocks) => {
  const state = stateOf(...blocks);
  expect(show(state.apply(insertPlainText(state, "x")))).toMatch(/^<bold>a?x/);
});

// The break must stay on the last paragraph alone: on "x" or "y" it would end the section too
// early.
test("plain text looks like the selection that it replaces, and the section ends behind it", () => {
  const section = { sectionBreakType: "nextPage", sectionProperties: {} } as const;
  const bold = marked("a[b", { bold: {} });
  const state = stateOf(p({ alignment: "center" }, bold), p(section, "c]d"));
  expect(show(state.apply(insertPlainText(state, "x\ny\nz")))).toBe(
    "<bold>ax</>{alignment:center} / <bold>y</>{alignment:center} / " +
      "<bold>z|</>d{alignment:center,sectionBreakType:nextPage,sectionProperties:{}}",
  );
});
