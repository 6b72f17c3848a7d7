/*
 * Runs paragraph commands on small documents and compares the result as text. In that text "|" is
 * the cursor, "[" and "]" are the ends of the selection, " / " stands between blocks, and braces
 * hold a paragraph's attributes. The table covers single commands; the tests after it cover how
 * styles, lists, bookmarks and page breaks act together.
 */
import type { Node } from "prosemirror-model";
import { expect, test, vi } from "vitest";
import type { ParagraphAttrs } from "../base/nodeAttrs";
import { applyStyle, generateTOC } from "../commands";
import { singletonManager } from "../schema";
import { p, row, run, show, stateOf } from "../testDocs";
import { insertPageBreak } from "./insertPageBreak";
import { splitBlockClearBorders } from "./splitBlockClearBorders";

/**
 * A string is a plain paragraph; what needs attributes or a table comes as a node.
 */
type Blocks = (string | Node)[];

/**
 * Aligned right, to tell these stops from the left one that `addTabStop` makes.
 */
const tabs = (...positions: number[]): Partial<ParagraphAttrs> => ({
  tabs: positions.map((position) => ({ position, alignment: "right" })),
});
/**
 * The marker makes it an item read from a file, not one made in the editor, so a toggle has to
 * move it to the editor's list and keep its level 2.
 */
const itemOfFile: Partial<ParagraphAttrs> = { numPr: { numId: 5, ilvl: 2 }, listMarker: "3." };

// Each row has a command, its arguments, the document and the expected text. Indents move by 720:
// 100 becomes 820, while 500 is less than one step and ends without an indent. An indent of 0
// stays written on a list item but is dropped elsewhere. In the toggles the first selected
// paragraph decides: if it is in the list, the second leaves its own list too.
test.each<[string, unknown[], Blocks, string]>([
  [
    "alignCenter",
    [],
    ["one", row("t[wo"), "th]ree", "four"],
    "one / table(tableRow(tableCell(t[wo{alignment:center}))) / th]ree{alignment:center} / four",
  ],
  ["setLineSpacing", [300], ["one|"], "one|{lineSpacing:300,lineSpacingRule:auto}"],
  ["setSpaceBefore", [0], [p({ spaceBefore: 9 }, "one|")], "one|{spaceBefore:0}"],
  [
    "increaseIndent",
    [],
    [p({ indentLeft: 100 }, "on[e"), "two]"],
    "on[e{indentLeft:820} / two]{indentLeft:720}",
  ],
  [
    "decreaseIndent",
    [],
    [p({ indentLeft: 1440 }, "on[e"), p({ indentLeft: 500 }, "two]")],
    "on[e{indentLeft:720} / two]",
  ],
  ["setIndentLeft", [-5], [p({ indentLeft: 100 }, "one|")], "one|"],
  [
    "setIndentLeft",
    [0],
    [p({ ...itemOfFile, indentLeft: 500 }, "one|")],
    "one|{indentLeft:0,numPr:{numId:5,ilvl:2},listMarker:3.}",
  ],
  ["setIndentFirstLine", [360, true], ["one|"], "one|{indentFirstLine:360,hangingIndent:true}"],
  ["setIndentFirstLine", [0], [p({ indentFirstLine: 360, hangingIndent: true }, "one|")], "one|"],
  [
    "removeSectionBreak",
    [],
    [p({ sectionBreakType: "nextPage", sectionProperties: {} }, "one|")],
    "one|",
  ],
  [
    "addTabStop",
    [500],
    [p(tabs(900, 500), "one|")],
    "one|{tabs:[{position:500,alignment:left,leader:none},{position:900,alignment:right}]}",
  ],
  ["removeTabStop", [900], [p(tabs(900), "on[e"), p(tabs(100), "two]")], "on[e / two]"],
  [
    "toggleBulletList",
    [],
    ["on[e", p(itemOfFile, "two]")],
    "on[e{numPr:{numId:1,ilvl:0},listIsBullet:true} / two]{numPr:{numId:1,ilvl:2},listIsBullet:true}",
  ],
  [
    "toggleBulletList",
    [],
    [p({ indentFirstLine: 360, _styleFormatting: { indentFirstLine: 360 } }, "one|")],
    "one|{numPr:{numId:1,ilvl:0},listIsBullet:true}",
  ],
  [
    "toggleBulletList",
    [],
    [p({ numPr: { numId: 1 }, _styleFormatting: { indentFirstLine: 360 } }, "one|")],
    "one|{indentFirstLine:360}",
  ],
  [
    "toggleNumberedList",
    [],
    [p({ numPr: { numId: 2 } }, "on[e"), p(itemOfFile, "two]")],
    "on[e / two]",
  ],
])("%s(%j) on %s", (name, args, blocks, expected) => {
  // An unknown name gives undefined, which fails the comparison.
  const command = singletonManager.getCommand(name)?.(...args);
  expect(command && show(run(stateOf(...blocks), command))).toBe(expected);
});

test("a new paragraph leaves what its style gave it when it gets another style", () => {
  const body = {
    styleId: "Body",
    indentFirstLine: 360,
    _styleFormatting: { indentFirstLine: 360 },
  };
  // The new paragraph must take over the record of its style along with the indent. Then 360
  // equals what "Body" gave, is not the paragraph's own, and goes when "Title" says nothing of it.
  const state = run(stateOf(p(body, "one|")), splitBlockClearBorders);
  const title = applyStyle("Title", { paragraphFormatting: { alignment: "center" } });
  expect(show(state && run(state, title))).toBe(
    "one{indentFirstLine:360,styleId:Body} / |{alignment:center,styleId:Title}",
  );
});

test("an item of a list keeps the indents of its list in a style that has others", () => {
  // The style asks for 360, but the item stays in its own list and so keeps -360 with its hanging
  // indent.
  const body = applyStyle("Body", { paragraphFormatting: { indentFirstLine: 360 } });
  const item = { numPr: { numId: 2, ilvl: 0 }, indentLeft: 720, hangingIndent: true };
  const { indentLeft, indentFirstLine, hangingIndent } =
    run(stateOf(p({ ...item, indentFirstLine: -360 }, "one|")), body)?.doc.firstChild?.attrs ?? {};
  expect([indentLeft, indentFirstLine, hangingIndent]).toEqual([720, -360, true]);
});

test("a table of contents links to the headings, each with one bookmark for it", () => {
  expect(show(run(stateOf("one|"), generateTOC))).toBe("declined");
  let calls = 0;
  // Call n returns n / 1e9, so the numbers can be foreseen. Each heading draws a name and then an
  // id: calls 0 and 1 give 100000000 and 2, calls 2 and 3 give 100000001 and 6.
  vi.spyOn(Math, "random").mockImplementation(() => calls++ / 1e9);
  const bookmarks = ["own", "_Toc5"].map((name) => ({ id: 1, name }));
  const headings = [
    p({ styleId: "Heading1", bookmarks }, "Two"),
    p({ styleId: "Heading2" }, "Three"),
  ];
  // The table splits "one" at the cursor, which stays with the "e". Of the first heading's
  // bookmarks "own" remains and "_Toc5" is replaced.
  expect(show(run(stateOf("on|e", ...headings), generateTOC)).split(" / ")).toEqual([
    "on",
    "<bold>Table of Contents</>{alignment:center,styleId:TOCHeading}",
    "<hyperlink{href:#_Toc100000000}>Two</>{styleId:TOC1}",
    "<hyperlink{href:#_Toc100000001}>Three</>{indentLeft:720,styleId:TOC2}",
    "|e",
    "Two{styleId:Heading1,bookmarks:[{id:1,name:own},{id:2,name:_Toc100000000}]}",
    "Three{styleId:Heading2,bookmarks:[{id:6,name:_Toc100000001}]}",
  ]);
});

// The empty paragraph behind a break keeps style and alignment, but not `pageBreakBefore`, the
// list or the list's indent. With text behind the cursor no paragraph is added, and in a table
// cell the command declines.
test.each<[Blocks, string]>([
  [["one|"], "one / pageBreak() / |"],
  [
    [p({ styleId: "Body", alignment: "both", pageBreakBefore: true }, "one|")],
    "one{alignment:both,pageBreakBefore:true,styleId:Body} / pageBreak() / " +
      "|{alignment:both,styleId:Body}",
  ],
  [
    [p({ numPr: { numId: 5 }, indentLeft: 720, styleId: "Body" }, "one|")],
    "one{indentLeft:720,numPr:{numId:5},styleId:Body} / pageBreak() / |{styleId:Body}",
  ],
  [["on[e]"], "on / pageBreak() / |e"],
  [["|one"], "pageBreak() / |one"],
  [[row("one|")], "declined"],
])("a page break in %s", (blocks, expected) => {
  expect(show(run(stateOf(...blocks), insertPageBreak))).toBe(expected);
});
