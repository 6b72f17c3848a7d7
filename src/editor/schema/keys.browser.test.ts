/*
 * Checks what keys do to a document when the plug-ins of the starter kit and the editing props
 * work together in a real view. A case gives blocks with the cursor or selection written into
 * their text, the keys to press, and the text that show makes of the result. Since that text holds
 * the cursor, the marks and the attributes that are set, one comparison covers both the content
 * and where the user ends up.
 */
import type { Node } from "prosemirror-model";
import { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import type { ParagraphAttrs } from "./base/nodeAttrs";
import { editingProps } from "./editingProps";
import { ExtensionManager } from "./extensionManager";
import { typeText } from "./input/typeText";
import { schema } from "./schema";
import { createStarterKit } from "./starterKit";
import { drawnTable } from "./tables/testTables";
import { marked, p, row, show, stateOf } from "./testDocs";

/** Presses the keys one after the other in an editor of its own; letters are typed. */
function press(blocks: (string | Node)[], keys: string): string {
  // The plug-ins are asked for once the schema is built and the runtime is started. The document
  // comes from stateOf, and reconfigure adds the plug-ins to it while its selection stays.
  const manager = new ExtensionManager(createStarterKit());
  manager.buildSchema();
  manager.initializeRuntime();
  const state = stateOf(...blocks).reconfigure({ plugins: manager.getPlugins() });
  const view = new EditorView(document.body, { ...editingProps, state });
  for (const name of keys.split(" ")) {
    // Reversed, the key comes first and its modifiers follow: "Ctrl-Shift-a" gives "a", then
    // "Shift" and "Ctrl". A space parts two presses, so "Enter x" is Enter and then a letter.
    const [key = "", ...modifiers] = name.split("-").reverse();
    // Cancelable, so that a key binding can call preventDefault as it would for a real key.
    const event = new KeyboardEvent("keydown", {
      key,
      ctrlKey: modifiers.includes("Ctrl"),
      shiftKey: modifiers.includes("Shift"),
      cancelable: true,
    });
    view.dom.dispatchEvent(event);
    // An event made by a script puts no letter into the page, so the letter goes in through
    // typeText. Only names of one character get here: "Ctrl-a x" selects all with the first and
    // writes just the "x".
    if (name.length === 1) typeText(view, name);
  }
  const shown = show(view.state);
  view.destroy();
  return shown;
}

/**
 * Levels count from 0, so this is the second level. One Shift-Tab leads to ilvl 0, and another
 * takes the paragraph out of the list.
 */
const item: Partial<ParagraphAttrs> = { numPr: { numId: 5, ilvl: 1 } };
/**
 * With a marker such as a file brings along. It has to go from a paragraph that gets a new place
 * or level: after Enter in "on|e" the first half keeps "3.", while the second has nothing but
 * numPr.
 */
const itemOfFile = { ...item, listMarker: "3.", listIsBullet: false, listNumFmt: "decimal" };
/**
 * Its attributes fare differently when the paragraph is split or joined, so one paragraph shows
 * for each of them which side gets it.
 */
const endOfSection: Partial<ParagraphAttrs> = {
  paraId: "A1",
  alignment: "right",
  borders: { top: { style: "single" } },
  bookmarks: [{ id: 1, name: "here" }],
  sectionBreakType: "nextPage",
};
/**
 * Bold and font together, since they part ways at Enter: the next paragraph goes on with Georgia
 * but not with bold. Within the paragraph, typing keeps both.
 */
const georgia = { bold: {}, fontFamily: { ascii: "Georgia" } };

/**
 * With a picture right before the cursor there is no text there to take the marks from, so they
 * have to come from further back.
 */
const picture = schema.node("image", { src: "" });
const textBox = schema.node("textBox", null, p({}, "one"));

/**
 * The section break is missing here because it goes to the second half. On both halves, it would
 * end the section twice. The alignment is the one attribute that both halves have.
 */
const FIRST_HALF =
  "{paraId:A1,alignment:right,borders:{top:{style:single}},bookmarks:[{id:1,name:here}]}";
/**
 * What a paragraph without attributes has after endOfSection is joined to it: the section still
 * ends there and the bookmark is kept, but alignment, borders and paraId are not taken over.
 */
const JOINED = "{sectionBreakType:nextPage,bookmarks:[{id:1,name:here}]}";

// Each row holds the keys, words for the title, the blocks and the expected text. In the blocks,
// "|" is the cursor, "[" and "]" enclose the selection, and a plain string is a paragraph. In the
// expected text, " / " parts neighbouring blocks, rows or cells, and attributes stand in the order
// in which show writes them, not in that of the input. So "on[e" and "t]wo" with Ctrl-Delete
// become "on|wo", followed by the attributes of JOINED, because the deleted paragraph end carried
// the section break.
test.each<[string, string, (string | Node)[], string]>([
  ["Ctrl-Enter", "begins a new page", ["on|e"], "on / pageBreak() / |e"],
  ["Ctrl-b", "switches bold text to plain", [p({}, marked("[one]", { bold: {} }))], "[one]"],
  ["Ctrl-Shift-a x", "selects nothing while Caps Lock makes the letter small", ["on|e"], "onx|e"],
  [
    "x y",
    "writes as an empty paragraph remembers it",
    [p({ defaultTextFormatting: { fontSize: 40, smallCaps: true } }, "|")],
    "<fontSize{size:40} smallCaps>xy|</>{defaultTextFormatting:{fontSize:40,smallCaps:true}}",
  ],
  [
    "Ctrl-b x",
    "takes the bold from what it remembers, and nothing else",
    [p({ defaultTextFormatting: { bold: true, fontSize: 40 } }, "|")],
    "<fontSize{size:40}>x|</>{defaultTextFormatting:{bold:true,fontSize:40}}",
  ],
  [
    "x",
    "looks like the text, not like the number of a note",
    [
      p(
        {},
        marked("one", georgia),
        marked("1|", { ...georgia, superscript: {}, footnoteRef: { id: 1 } }),
      ),
    ],
    "<bold fontFamily{ascii:Georgia}>one</>" +
      "<bold fontFamily{ascii:Georgia} superscript footnoteRef{id:1}>1</>" +
      "<bold fontFamily{ascii:Georgia}>x|</>",
  ],
  [
    "x",
    "is not deleted with the text around it",
    [p({}, marked("o|ne", { deletion: { author: "Ann" } }))],
    "<deletion{author:Ann}>o</>x|<deletion{author:Ann}>ne</>",
  ],
  [
    "x",
    "looks like the text before a picture",
    [p({}, marked("one", georgia), picture, "|")],
    "<bold fontFamily{ascii:Georgia}>one</>image()<bold fontFamily{ascii:Georgia}>x|</>",
  ],
  [
    "x",
    "looks like the text behind a tab that it replaces",
    [p({}, "[", schema.node("tab"), marked("on]e", georgia))],
    "<bold fontFamily{ascii:Georgia}>x|e</>",
  ],
  [
    "x",
    "looks like the text, not like a link",
    [p({}, marked("|one", { bold: {}, underline: {}, hyperlink: { href: "#one" } }))],
    "<bold>x|</><bold underline hyperlink{href:#one}>one</>",
  ],
  [
    "Ctrl-a x",
    "goes on like the first paragraph when all is replaced",
    [p({ styleId: "Body", defaultTextFormatting: { fontSize: 28 } }, "one"), "two"],
    "x|{styleId:Body,defaultTextFormatting:{fontSize:28}}",
  ],
  ["Shift-Enter", "puts a line break for the selection", ["one[ two]"], "onehardBreak()|"],

  [
    "Enter",
    "gives each half of a paragraph its due",
    [p(endOfSection, "on|e")],
    `on${FIRST_HALF} / |e{alignment:right,sectionBreakType:nextPage}`,
  ],
  [
    "Enter",
    "continues the style, alignment and indent behind a paragraph",
    [p({ styleId: "Body", alignment: "both", indentFirstLine: 360 }, "one|"), "two"],
    "one{alignment:both,indentFirstLine:360,styleId:Body} / " +
      "|{alignment:both,indentFirstLine:360,styleId:Body} / two",
  ],
  [
    "Enter x",
    "continues the font, and not the bold",
    [p({}, marked("one|", georgia))],
    "<bold fontFamily{ascii:Georgia}>one</> / " +
      "<fontFamily{ascii:Georgia}>x|</>{defaultTextFormatting:{fontFamily:{ascii:Georgia}}}",
  ],
  [
    "Enter x",
    "continues the font of an empty paragraph",
    [p({ defaultTextFormatting: { fontSize: 28, color: { auto: true } } }, "|")],
    "{defaultTextFormatting:{fontSize:28,color:{auto:true}}} / " +
      "<fontSize{size:28}>x|</>{defaultTextFormatting:{fontSize:28,color:{auto:true}}}",
  ],
  [
    "Enter",
    "makes the next item of a list, whose number is still to be found",
    [p({ ...itemOfFile, paraId: "A1" }, "on|e")],
    "on{paraId:A1,numPr:{numId:5,ilvl:1},listNumFmt:decimal,listIsBullet:false,listMarker:3.} / " +
      "|e{numPr:{numId:5,ilvl:1}}",
  ],
  [
    "Enter",
    "ends the list in an empty item",
    [p({ ...itemOfFile, indentLeft: 9 }, "|")],
    "|{indentLeft:9}",
  ],
  [
    "Enter",
    "goes on behind a picture",
    [p(item, picture, "|")],
    "image(){numPr:{numId:5,ilvl:1}} / |{numPr:{numId:5,ilvl:1}}",
  ],

  [
    "Backspace",
    "takes an item out of its list",
    ["one", p({ ...item, indentLeft: 9 }, "|two")],
    "one / |two{indentLeft:9}",
  ],
  [
    "Backspace",
    "takes the indent",
    ["one", p({ indentLeft: 9, bookmarks: [{ id: 1, name: "here" }] }, "|two")],
    "one / |two{bookmarks:[{id:1,name:here}]}",
  ],
  ["Backspace", "joins what has none", ["one", p({ indentLeft: -9 }, "|two")], "one|two"],
  ["Backspace", "keeps the end of a section", ["one", p(endOfSection, "|two")], `one|two${JOINED}`],
  ["Delete", "keeps it too", ["one|", p(endOfSection, "two")], `one|two${JOINED}`],
  ["Ctrl-Backspace", "keeps it too", ["one", p(endOfSection, "|two")], `one|two${JOINED}`],
  ["Ctrl-Delete", "keeps it too", ["one|", p(endOfSection, "two")], `one|two${JOINED}`],
  ["Ctrl-Delete", "keeps it once", ["on[e", p(endOfSection, "t]wo")], `on|wo${JOINED}`],
  ["x", "keeps it too", ["on[e", p(endOfSection, "t]wo")], `onx|wo${JOINED}`],
  ["Delete", "keeps it with a selection", ["on[e", p(endOfSection, "t]wo")], `on|wo${JOINED}`],
  [
    "Delete",
    "keeps it below a table",
    [row("o[ne"), "two", p(endOfSection, "th]ree")],
    `table(tableRow(tableCell(o|))) / ree${JOINED}`,
  ],
  [
    "Delete",
    "leaves the cells in their places",
    ["on[e", row("two", "thr]ee")],
    "on| / table(tableRow(tableCell() / tableCell(ee)))",
  ],
  [
    "x",
    "leaves the text below a table there",
    [row("o[ne", "two"), "th]ree"],
    "table(tableRow(tableCell(ox|) / tableCell())) / ree",
  ],
  [
    "Backspace",
    "takes the number of a note as a whole",
    [p({}, "one", marked("12|", { footnoteRef: { id: "12" } }))],
    "one|",
  ],
  ["x", "takes a table that is selected as a whole", ["on[e", row("two"), "th]ree"], "onx|ree"],
  [
    "Delete",
    "takes all tables between the texts",
    ["on[e", schema.node("pageBreak"), row("two"), row("three"), "fo]ur"],
    "on|ur",
  ],
  ["Backspace", "leaves a text box alone", [textBox, "|two"], "textBox(one) / |two"],

  [
    "ArrowLeft",
    "goes into the table above",
    [row("one", "two"), "|three"],
    "table(tableRow(tableCell(one) / tableCell(two|))) / three",
  ],
  [
    "Shift-ArrowRight",
    "selects no cell where the row has ended",
    [drawnTable("a b / c|")],
    "table(tableRow(tableCell(a) / tableCell(b)) / tableRow(tableCell(c|)))",
  ],
  [
    "Tab",
    "goes to the next cell",
    [row("one|", "two")],
    "table(tableRow(tableCell(one) / tableCell(|two)))",
  ],
  ["Tab", "makes a tab in the last cell", [row("one|")], "table(tableRow(tableCell(onetab()|)))"],
  [
    "Tab",
    "moves an item one level down",
    [p({ ...itemOfFile, indentLeft: 9 }, "o|ne")],
    "o|ne{numPr:{numId:5,ilvl:2}}",
  ],
  [
    "Tab",
    "makes a tab at the ninth level",
    [p({ numPr: { numId: 5, ilvl: 8 } }, "one|")],
    "onetab()|{numPr:{numId:5,ilvl:8}}",
  ],
  ["Shift-Tab", "moves an item one level up", [p(item, "one|")], "one|{numPr:{numId:5,ilvl:0}}"],
  ["Shift-Tab Shift-Tab", "takes it out of the list at the first", [p(item, "one|")], "one|"],
])("%s %s", (keys, _what, blocks, expected) => {
  // The strings must match exactly, so an attribute or mark that a key leaves behind by mistake
  // fails the case just as a wrong letter does.
  expect(press(blocks, keys)).toBe(expected);
});
