/*
 * Runs the starter kit's commands and key bindings, and two commands from outside it, with the
 * caret at each text position of one small document. Each run must agree with its dry run, leave a
 * valid document, keep the letters and be undone in one step.
 */
import { undo } from "prosemirror-history";
import { TextSelection } from "prosemirror-state";
import { expect, test } from "vitest";
import type { EditorCommand } from "./base/extension";
import { clearFormatting } from "./marks/clearFormatting";
import { insertPageBreak } from "./paragraphs/insertPageBreak";
import { schema } from "./schema";
import { createStarterKit } from "./starterKit";
import { marked, p, row, run, show, stateOf } from "./testDocs";

/**
 * For factories that cannot do without arguments; the others are called with none. Inserted text
 * is "1", which cannot stand in for a lost letter.
 */
const ARGUMENTS: Record<string, unknown[]> = {
  setTextColor: [{ rgb: "FF0000" }],
  setTableBorderColor: ["FF0000"],
  setHyperlink: ["#1"],
  insertHyperlink: ["1", "#1"],
  insertFootnote: [1],
  insertEndnote: [1],
  setTabs: [[]],
  insertTable: [2, 2],
  setCellMargins: [{}],
  setTableProperties: [{}],
  applyTableStyle: [{}],
};

const commands: [string, EditorCommand][] = [
  ["insertPageBreak", insertPageBreak],
  ["clearFormatting", clearFormatting],
  ...createStarterKit().flatMap((extension): [string, EditorCommand][] => {
    // The extensions get the schema that `book` is built with, or their commands would not know
    // its nodes.
    const { commands = {}, keyboardShortcuts = {} } = extension.onSchemaReady({ schema });
    return [
      ...Object.entries(commands).map(([name, make]): [string, EditorCommand] => [
        name,
        make(...(ARGUMENTS[name] ?? [])),
      ]),
      ...Object.entries(keyboardShortcuts),
    ];
  }),
];

const item = { numPr: { numId: 1, ilvl: 1 }, indentLeft: 9, sectionBreakType: "nextPage" } as const;
const control = schema.node("sdt", null, schema.text("g"));
/**
 * No letter occurs twice, so one that is missing afterwards was lost and has no double to hide it.
 */
const book = stateOf(
  p({ styleId: "Heading1" }, "a", marked("b", { bold: {} }), schema.node("tab"), "c"),
  p(item, "d"),
  p({}),
  schema.node("pageBreak"),
  p(
    { indentLeft: 9 },
    control,
    marked("e", { hyperlink: { href: "#" } }),
    schema.node("image", { src: "" }),
  ),
  row("h", row("i", "j"), "k"),
  schema.node("textBox", null, [p({}, "l"), p(item)]),
  "m",
);

test.each(commands)("%s keeps all text, at every place, and can be undone", (name, command) => {
  const deletesText = /^delete(Row|Column|Table)$/.test(name);
  for (let pos = 0; pos < book.doc.content.size; pos++) {
    const $pos = book.doc.resolve(pos);
    // Between blocks a caret has no place.
    if (!$pos.parent.inlineContent) continue;
    const state = book.apply(book.tr.setSelection(new TextSelection($pos)));
    const after = run(state, command);
    expect(command(state), `dry run in ${show(state)}`).toBe(after !== null);
    if (!after) continue;
    // Throws when the content breaks the schema.
    after.doc.check();
    const lost = [...book.doc.textContent].filter(
      (letter) => !after.doc.textContent.includes(letter),
    );
    expect(deletesText ? [] : lost, `lost in ${show(state)}`).toEqual([]);
    // A command may change just the selection or the stored marks; then there is nothing to undo.
    const undone = after.doc === state.doc ? after : run(after, undo);
    expect(undone?.doc.eq(book.doc)).toBe(true);
  }
});
