/*
 * Runs edit commands on small bodies written in a one-line notation and compares the outcome in
 * the same notation. `readBody` turns such lines into a document, `executeCommand` edits it, and
 * `show` turns the blocks back into lines, so a case reads as before and after. What the notation
 * cannot express, such as the content of tables, the ends of sections, list markers and errors,
 * has tests of its own further down.
 */
import { expect, test } from "vitest";
import type { BlockContent, Document } from "../../model/document";
import type { Paragraph, ParagraphContent, Run, RunContent } from "../../model/paragraph";
import { DocumentAgent } from "./DocumentAgent";
import type { DocumentCommand } from "./documentCommand";
import { executeCommand, executeCommands } from "./executeCommand";

// Paragraphs are written as their items with "|" between them: text, *bold* and /italic/ text,
// <links>, [ and ] for a bookmark's ends; "→" is a tab in a run, "▣" a
// picture and "§" the start of a field.

const PICTURE: RunContent = {
  type: "drawing",
  image: { type: "image", rId: "rId1", size: { width: 1, height: 1 }, wrap: { type: "inline" } },
};
/**
 * Built while the module loads, which works above `paragraph`, `readItem` and `readRun` only
 * because function declarations are hoisted; as arrow constants they would not exist yet.
 */
const TABLE: BlockContent = {
  type: "table",
  rows: [{ type: "tableRow", cells: [{ type: "tableCell", content: [paragraph("{name}")] }] }],
};

/**
 * An empty notation means no items at all, whereas splitting it would give one empty run. An empty
 * table cell is expected to look like this too.
 */
function paragraph(notation: string): Paragraph {
  return { type: "paragraph", content: notation ? notation.split("|").map(readItem) : [] };
}

function readItem(notation: string): ParagraphContent {
  if (notation === "[") return { type: "bookmarkStart", id: 1, name: "here" };
  if (notation === "]") return { type: "bookmarkEnd", id: 1 };
  const inner = notation.slice(1, -1);
  if (notation.startsWith("<")) {
    return { type: "hyperlink", href: "https://example.org", children: [readRun(inner)] };
  }
  return readRun(notation);
}

function readRun(notation: string): Run {
  const inner = notation.slice(1, -1);
  if (notation.startsWith("*")) return { ...readRun(inner), formatting: { bold: true } };
  if (notation.startsWith("/")) return { ...readRun(inner), formatting: { italic: true } };
  // The group in the pattern makes `split` keep the signs themselves: "▣a→b" gives "", "▣", "a",
  // "→" and "b". Empty pieces arise at the ends and between neighbouring signs and are dropped.
  const content = notation.split(/([→▣§])/).flatMap((part): RunContent[] => {
    if (part === "→") return [{ type: "tab" }];
    if (part === "▣") return [PICTURE];
    if (part === "§") return [{ type: "fieldChar", charType: "begin" }];
    return part ? [{ type: "text", text: part }] : [];
  });
  return { type: "run", content };
}

function show(block: BlockContent): string {
  return block.type === "table" ? "table" : block.content.map(showItem).join("|");
}

/**
 * Reverses `readItem`. An empty run becomes an empty string and stays visible as two bars in a
 * row, as in "Hel|▣||lo". Kinds without a sign show their type name, so an unexpected item fails a
 * case instead of vanishing.
 */
function showItem(item: ParagraphContent): string {
  if (item.type === "bookmarkStart") return "[";
  if (item.type === "bookmarkEnd") return "]";
  if (item.type === "hyperlink") return `<${item.children.map(showItem).join("|")}>`;
  if (item.type !== "run") return item.type;
  const text = item.content.map(showPart).join("");
  const { bold, italic } = item.formatting ?? {};
  const slanted = italic ? `/${text}/` : text;
  return bold ? `*${slanted}*` : slanted;
}

const SIGNS = new Map<string, string>([
  ["tab", "→"],
  ["drawing", "▣"],
  ["fieldChar", "§"],
]);
const showPart = (part: RunContent) =>
  part.type === "text" ? part.text : (SIGNS.get(part.type) ?? part.type);

/**
 * An agent on an empty buffer supplies the other parts of the package; only the body is replaced
 * by the given blocks.
 */
const readBody = (blocks: readonly string[]): Document => {
  const { package: parts, ...document } = new DocumentAgent(new ArrayBuffer(0)).getDocument();
  const content = blocks.map((block) => (block === "table" ? TABLE : paragraph(block)));
  return { ...document, package: { ...parts, document: { content } } };
};

const at = (paragraphIndex: number, offset: number) => ({ paragraphIndex, offset });
const from = (start: readonly [number, number], end: readonly [number, number]) => ({
  start: at(...start),
  end: at(...end),
});
const IMAGE = "data:image/png;base64,AA==";

// Offsets count only the text of runs that stand directly in the paragraph; tabs, pictures, fields
// and links have no width. In "ab|<cd>|ef" the range 2 to 4 is therefore "ef", and in "▣a→b"
// offset 1 lies between "a" and "b", where the new run lands behind the tab. Paragraph indexes
// skip tables: from offset 2 in "abcd" to offset 1 in paragraph 2, "123", leaves "ab|23", removes
// "xyz" and moves the table behind.
test.each<[string, string[], DocumentCommand, string[]]>([
  [
    "text between two runs looks like the first",
    ["*Hel*|lo"],
    { type: "insertText", position: at(0, 3), text: "X" },
    ["*Hel*|*X*|lo"],
  ],
  [
    "text at the start looks like what follows",
    ["*Hel*|lo"],
    { type: "insertText", position: at(0, 0), text: "X" },
    ["*X*|*Hel*|lo"],
  ],
  [
    "text far behind the end stands alone",
    ["*Hello*|<link>"],
    { type: "insertText", position: at(0, 99), text: "X" },
    ["*Hello*|<link>|X"],
  ],
  [
    "text inside a run costs neither its tabs nor its pictures",
    ["▣a→b"],
    { type: "insertText", position: at(0, 1), text: "X" },
    ["▣a→|X|b"],
  ],
  [
    "text beside a picture does not replace it",
    ["▣|ab"],
    { type: "insertText", position: at(0, 0), text: "X" },
    ["▣|X|ab"],
  ],
  [
    "deleting inside a run leaves one run",
    ["abcdef"],
    { type: "deleteText", range: from([0, 1], [0, 4]) },
    ["aef"],
  ],
  [
    "deleting passes over links and over pictures beside the range",
    ["ab▣|<cd>|ef|▣"],
    { type: "deleteText", range: from([0, 1], [0, 2]) },
    ["a▣|<cd>|ef|▣"],
  ],
  [
    "deleting takes runs and tabs that stand in the range, but no part of a field",
    ["ab→c|▣|§|def"],
    { type: "deleteText", range: from([0, 1], [0, 5]) },
    ["a|§|f"],
  ],
  [
    "deleting over paragraphs joins the ends and keeps tables",
    ["abcd", "table", "xyz", "123"],
    { type: "deleteText", range: from([0, 2], [2, 1]) },
    ["ab|23", "table"],
  ],
  [
    "replacing over paragraphs",
    ["abcd", "table", "xyz", "123"],
    { type: "replaceText", range: from([0, 2], [2, 1]), text: "Q" },
    ["ab|Q|23", "table"],
  ],
  [
    "new text stands where the old one stood",
    ["ab|<cd>|ef"],
    { type: "replaceText", range: from([0, 2], [0, 4]), text: "Q" },
    ["ab|<cd>|Q"],
  ],
  [
    "new text looks like the old one when nothing else is left",
    ["▣|*cat*"],
    { type: "replaceText", range: from([0, 0], [0, 3]), text: "dog" },
    ["▣|*dog*"],
  ],
  [
    "formatting a part of a run",
    ["/abcdef/"],
    { type: "formatText", range: from([0, 2], [0, 4]), formatting: { bold: true } },
    ["/ab/|*/cd/*|/ef/"],
  ],
  [
    "formatting over paragraphs, beyond the last",
    ["ab", "table", "→cd"],
    { type: "formatText", range: from([0, 1], [9, 1]), formatting: { bold: true } },
    ["a|*b*", "table", "*→cd*"],
  ],
  [
    "a link takes the place of its text",
    ["Hello world"],
    { type: "insertHyperlink", range: from([0, 0], [0, 5]), url: "https://example.org" },
    ["<Hello>| world"],
  ],
  [
    "a link becomes text again and keeps its bookmarks",
    ["ab|<cd>|ef"],
    { type: "removeHyperlink", range: from([0, 0], [0, 0]) },
    ["ab|cd|ef"],
  ],
  ["a picture", ["Hello"], { type: "insertImage", position: at(0, 3), src: IMAGE }, ["Hel|▣||lo"]],
  [
    "a table behind a paragraph",
    ["a", "b"],
    { type: "insertTable", position: at(0, 0), rows: 1, columns: 1 },
    ["a", "table", "b"],
  ],
  [
    "a table at the end",
    ["a", "b"],
    { type: "insertTable", position: at(7, 0), rows: 1, columns: 1 },
    ["a", "b", "table"],
  ],
  [
    "a paragraph break doubles nothing",
    ["[|ab▣|<cd>|ef|]"],
    { type: "insertParagraphBreak", position: at(0, 3) },
    ["[|ab▣|<cd>|e", "f|]"],
  ],
  [
    "a paragraph break at the start moves everything",
    ["[|▣ab|]"],
    { type: "splitParagraph", position: at(0, 0) },
    ["", "[|▣ab|]"],
  ],
  [
    "merging keeps tables and ends with the last paragraph",
    ["a", "table", "*b*", "c"],
    { type: "mergeParagraphs", paragraphIndex: 0, count: 7 },
    ["a|*b*|c", "table"],
  ],
  [
    "values are plain text, and so are names",
    ["{a.b} {axb} {|a.b}|<{a.b}>"],
    { type: "applyVariables", values: { "a.b": "$&" } },
    ["$& {axb} {|a.b}|<$&>"],
  ],
])("%s", (_what, blocks, command, expected) => {
  const document = readBody(blocks);
  // Modules are strict code, so a command that writes to a frozen record throws and fails its
  // case.
  const edited = executeCommand(freeze(document), command);
  expect(edited.package.document.content.map(show)).toEqual(expected);
});

/** Makes sure that a command changes nothing in what it is given. */
function freeze<Value>(value: Value): Value {
  // `Object.freeze` throws on a typed array that has elements, so views on buffers are passed
  // over. Nothing remembers what was visited: a record that contained itself would recurse without
  // end.
  if (typeof value === "object" && value !== null && !ArrayBuffer.isView(value)) {
    Object.values(value).forEach(freeze);
    Object.freeze(value);
  }
  return value;
}

test("blocks that a command does not change stay the same records, inside tables too", () => {
  const document = readBody(["a {b}", "table", "c"]);
  const before = document.package.document.content;
  const { content } = executeCommand(document, { type: "applyVariables", values: { b: "x" } })
    .package.document;
  // Compared with `===`, because `toEqual` would also accept an equal copy. The table has a
  // placeholder, but `{name}` gets no value here, so its record has to survive.
  expect(content.map((block, index) => block === before[index])).toEqual([false, true, true]);
});

test("the end of a section stays behind its text", () => {
  const sectionProperties = { pageWidth: 12240 };
  const document = readBody(["ab", "cd"]);
  const ending = { ...paragraph("cdef"), sectionProperties };
  const content = [paragraph("ab"), ending];
  const sectioned = {
    ...document,
    package: { ...document.package, document: { content } },
  };
  const endsSection = (command: DocumentCommand) =>
    executeCommand(sectioned, command).package.document.content.map(
      (block) => block.type === "paragraph" && block.sectionProperties === sectionProperties,
    );
  // Breaking "cdef" at 2 gives "ab", "cd" and "ef", and only the last may end the section. If "cd"
  // kept the properties as well, there would be one section more.
  expect(endsSection({ type: "insertParagraphBreak", position: at(1, 2) })).toEqual([
    false,
    false,
    true,
  ]);
  // The merged paragraph takes over the section end of the one it absorbs; "ab" had none itself.
  expect(endsSection({ type: "mergeParagraphs", paragraphIndex: 0, count: 1 })).toEqual([true]);
});

test("a table holds its data and repeats its header", () => {
  // The data covers one of four cells. The missing cell in row 0 and the whole missing row 1 must
  // both turn into cells with an empty paragraph.
  const { content } = executeCommand(readBody(["a"]), {
    type: "insertTable",
    position: at(0, 0),
    rows: 2,
    columns: 2,
    data: [["x"]],
    hasHeader: true,
  }).package.document;
  const cell = (text: string) => ({ type: "tableCell", content: [paragraph(text)] });
  expect(content[1]).toEqual({
    type: "table",
    rows: [
      { type: "tableRow", formatting: { header: true }, cells: [cell("x"), cell("")] },
      { type: "tableRow", cells: [cell(""), cell("")] },
    ],
  });
});

// Only list 5 is defined below, as a bullet "–". Lists 1 and 2 fall back to "•" and "1.". Number 0
// and a `numPr` that is present but undefined both take the paragraph out of its list, while
// formatting without that key leaves the old marker alone.
test.each([
  [{ numPr: { numId: 1 } }, { level: 0, numId: 1, marker: "•", isBullet: true }],
  [{ numPr: { numId: 2, ilvl: 1 } }, { level: 1, numId: 2, marker: "1.", isBullet: false }],
  [{ numPr: { numId: 5 } }, { level: 0, numId: 5, marker: "–", isBullet: true }],
  [{ numPr: { numId: 0 } }, undefined],
  [{ numPr: undefined }, undefined],
  [{ alignment: "center" }, { marker: "old" }],
])("formatting a paragraph with %j", (formatting, expected) => {
  const document = readBody([]);
  const levels = [{ ilvl: 0, numFmt: "bullet", lvlText: "–" }];
  const numbering = {
    abstractNums: [{ abstractNumId: 3, levels }],
    nums: [{ numId: 5, abstractNumId: 3 }],
  };
  const listRendering = { level: 0, numId: 9, marker: "old", isBullet: false, numFmt: "decimal" };
  const body = { content: [{ ...paragraph("a"), listRendering }] };
  const edited = executeCommand(
    { ...document, package: { ...document.package, numbering, document: body } },
    { type: "formatParagraph", paragraphIndex: 0, formatting },
  );
  const [block] = edited.package.document.content;
  // When nothing is expected, `expected &&` passes `undefined` on, so the rendering must be gone.
  // A block that is no paragraph gives `false` and fails either way.
  expect(block?.type === "paragraph" && block.listRendering).toEqual(
    expected && expect.objectContaining(expected),
  );
});

test("a variable is named once", () => {
  const command: DocumentCommand = { type: "setVariable", name: "total" };
  expect(executeCommands(readBody([]), [command, command]).templateVariables).toEqual(["total"]);
});

// The body has one paragraph and a table, so index 1 is missing although there are two blocks. The
// link case names paragraphs 5 and 6, which do not exist either: the check for a single paragraph
// has to come before the lookup. `toString` is inherited by plain objects, so a lookup that did
// not ask for own keys would find it.
test.each<[string, unknown]>([
  ["Paragraph index 1 not found", { type: "insertText", position: at(1, 0), text: "X" }],
  ["Paragraph index 2 not found", { type: "deleteText", range: from([0, 0], [2, 0]) }],
  ["Paragraph index -1 not found", { type: "applyStyle", paragraphIndex: -1, styleId: "Title" }],
  [
    "Hyperlinks cannot span multiple paragraphs",
    { type: "insertHyperlink", range: from([5, 0], [6, 0]), url: "https://example.org" },
  ],
  ["Unknown command type: toString", { type: "toString" }],
])("%s", (message, command) => {
  expect(() => executeCommand(readBody(["a", "table"]), command as DocumentCommand)).toThrow(
    message,
  );
});
