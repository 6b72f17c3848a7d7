/*
 * Copies, cuts and pastes in real editor views and compares the document that results with the one
 * expected. Most tests turn a selection into clipboard HTML, paste that string into the same or a
 * new view, and look at the document as JSON or as a short text notation. They cover three things:
 * what is copied in the editor comes back with all its attributes, a copy doesn't repeat ids that
 * its source still holds, and HTML from elsewhere keeps little more than its text and basic marks.
 * All views share the secret of the latest copy, so a test must paste its HTML before anything
 * else is copied if it expects every attribute back.
 */
import type { Attrs, MarkType, Node, NodeType } from "prosemirror-model";
import { AllSelection, EditorState, NodeSelection, TextSelection } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import { editingProps } from "./editingProps";
import { schema } from "./schema";
import { drawnTable, drawTable, stateAt } from "./tables/testTables";
import { marked, p, show, stateOf } from "./testDocs";

const { nodes, marks } = schema;

const paragraph = (...content: Node[]) => nodes.paragraph.create(null, content);
/**
 * Marks are given by name, as in `{ fontSize: { size: 21 } }`. Their order here doesn't matter,
 * since the schema sorts the marks of a text by rank.
 */
const text = (characters: string, attrsByMark: Record<string, Attrs> = {}) =>
  schema.text(
    characters,
    Object.entries(attrsByMark).map(([name, attrs]) => schema.mark(name, attrs)),
  );

/** A view whose whole document is selected. */
function viewOf(doc: Node) {
  // With everything selected, the content of the selection is the whole document, and a paste
  // replaces all of it.
  const state = EditorState.create({ doc, selection: new AllSelection(doc) });
  return new EditorView(null, { ...editingProps, state });
}

/** What an empty document holds after the HTML has been pasted into it. */
function paste(html: string): Node {
  // The one empty paragraph is replaced as well, so the result holds nothing but what was pasted.
  const view = viewOf(nodes.doc.create(null, [paragraph()]));
  view.pasteHTML(html);
  return view.state.doc;
}

/**
 * The copy passes through a string of HTML, as it would between two windows, so no node object can
 * slip from one document into the other.
 */
function copyAndPaste(doc: Node): Node {
  const view = viewOf(doc);
  return paste(view.serializeForClipboard(view.state.selection.content()).dom.innerHTML);
}

/** Every attribute of a type with a value that is not its default. */
function unusualAttrs({ spec }: NodeType | MarkType): Attrs {
  // Booleans are turned round, numbers grow by one, and the rest becomes a string with a 7 behind
  // it: false gives true, 0 gives 1, null gives "null7". The value must differ from the default,
  // because the label leaves defaults out and a lost default would come back unnoticed.
  const attrs = Object.entries(spec.attrs ?? {}).map(([name, { default: usual }]) => {
    if (typeof usual === "boolean") return [name, !usual];
    return [name, typeof usual === "number" ? usual + 1 : `${usual}7`];
  });
  return Object.fromEntries(attrs);
}

/**
 * Taken from the schema, so a new mark is tested without a change here. Deleted text is not copied
 * at all, which leaves nothing to compare for its mark.
 */
const copiedMarks = Object.keys(marks).filter((name) => name !== "deletion");
test.each(copiedMarks)("the clipboard keeps every attribute of the mark %s", (name) => {
  const attrs = { ...unusualAttrs(schema.marks[name] as MarkType) };
  // Its text is the note's id.
  if (name === "footnoteRef") Object.assign(attrs, { noteType: "endnote", id: "b" });
  // The unmarked "a" in front shows that the mark neither spreads to its neighbour nor gets lost
  // at the border. For a note, the text "b" has to equal the id, since the copy is written without
  // that text and it is filled in again from the id.
  const doc = nodes.doc.create(null, [paragraph(text("a"), text("b", { [name]: attrs }))]);
  expect(copyAndPaste(doc).toJSON()).toEqual(doc.toJSON());
});

test("the clipboard keeps every attribute of every node", () => {
  // Attributes passed in win over the made-up ones. They are needed where a value must have a
  // certain form, such as a list of bookmarks or the XML of a formula.
  const fill = (type: NodeType, content?: Node | Node[], attrs?: Attrs) =>
    type.create({ ...unusualAttrs(type), ...attrs }, content);
  // The row has two cells side by side, so each spans one column and one row and has one width.
  // Made-up spans and widths would not fit together in a table.
  const cell = { colspan: 1, rowspan: 1, colwidth: [50] };
  const inline = [
    text("a"),
    nodes.hardBreak.create(),
    nodes.tab.create(),
    fill(nodes.image),
    fill(nodes.shape),
    fill(nodes.field),
    fill(nodes.sdt, [text("b"), nodes.tab.create()]),
    fill(nodes.object),
    fill(nodes.math, [], { ommlXml: "<m:oMath><m:r>x</m:r></m:oMath>" }),
  ];
  // The last paragraph ends with a line break on purpose: HTML doesn't count a break in that
  // place, so the serializer writes it twice and only one may come back. The empty paragraph in
  // the second cell must survive too.
  const doc = nodes.doc.create(null, [
    fill(nodes.paragraph, inline, { bookmarks: [{ id: 1, name: "here" }] }),
    nodes.pageBreak.create(),
    fill(nodes.textBox, paragraph(text("c"))),
    fill(
      nodes.table,
      fill(nodes.tableRow, [
        fill(nodes.tableHeader, paragraph(text("d")), cell),
        fill(nodes.tableCell, [paragraph(), paragraph(text("e"))], cell),
      ]),
    ),
    paragraph(text("f"), nodes.hardBreak.create()),
  ]);
  const seen = new Set(["doc", "horizontalRule"]); // only pasted text has rules
  doc.descendants((node) => void seen.add(node.type.name));
  // Fails as soon as the schema has a node that the document above lacks, so that a new node can't
  // go untested.
  expect([...seen].sort()).toEqual(Object.keys(nodes).sort());
  expect(copyAndPaste(doc).toJSON()).toEqual(doc.toJSON());
});

test("text keeps all its marks together, in the order of the schema", () => {
  // "much" bears nine marks at once, and each becomes an element with its own label inside the one
  // before. Values that are records, such as the colors, travel in the list shared by the whole
  // copy. "much" and "tracked" stand side by side with insertions of different revisions, which
  // must not become one.
  const doc = nodes.doc.create(null, [
    paragraph(
      text("plain "),
      text("much", {
        bold: {},
        underline: { style: "wave", color: { rgb: "FF0000" } },
        textColor: { themeColor: "accent1", themeShade: "BF" },
        highlight: { color: "white" },
        fontSize: { size: 21 },
        fontFamily: { hAnsi: "Book Antiqua" },
        hyperlink: { href: "../notes.docx", rId: "rId7" },
        comment: { commentId: 3 },
        insertion: { revisionId: 5, author: "Ann", date: "2024-01-01T00:00:00Z" },
      }),
      text("tracked", { insertion: { revisionId: 7, author: "Ann" } }),
      text("1", { footnoteRef: { id: "1" } }),
      text("up", { superscript: {} }),
    ),
  ]);
  expect(copyAndPaste(doc).toJSON()).toEqual(doc.toJSON());
});

test("a copy has no bookmarks that its source keeps", () => {
  const heading = (name: string) =>
    nodes.paragraph.create({ bookmarks: [{ id: 1, name }] }, text(name));
  // The first paste replaces both headings, so their names are free and the copy keeps them. The
  // second replaces only the first paragraph: "a" is free again, but "b" still stands behind it,
  // so the pasted "b" loses its bookmark.
  const view = viewOf(nodes.doc.create(null, [heading("a"), heading("b")]));
  const html = view.serializeForClipboard(view.state.selection.content()).dom.innerHTML;
  const names = () => view.state.doc.children.map((node) => node.attrs.bookmarks?.[0].name);
  view.pasteHTML(html);
  expect(names()).toEqual(["a", "b"]);
  view.dispatch(view.state.tr.setSelection(NodeSelection.create(view.state.doc, 0)));
  view.pasteHTML(html);
  expect(names()).toEqual(["a", undefined, "b"]);
});

test("a copy has no comment that its source keeps", () => {
  const comment = { comment: { commentId: 3 } };
  const state = stateOf(p({}, marked("[one] two", comment)));
  const view = new EditorView(null, { ...editingProps, state });
  const { innerHTML } = view.serializeForClipboard(state.selection.content()).dom;
  // The seven characters of "one two" start at position 1, so 8 is the end of the paragraph. The
  // source stays where it is, and therefore the pasted "one" must be without the comment.
  view.dispatch(state.tr.setSelection(TextSelection.create(state.doc, 8)));
  view.pasteHTML(innerHTML);
  expect(show(view.state)).toBe("<comment{commentId:3}>one two</>one|");
});

test("one of two empty lines is copied alone", () => {
  // The selection reaches from one empty paragraph into the next and so holds a single paragraph
  // end. Each paste between "o" and "ne" must add exactly one empty line.
  const state = stateOf("one", "[", "]", "two");
  const view = new EditorView(null, { ...editingProps, state });
  const { innerHTML } = view.serializeForClipboard(state.selection.content()).dom;
  view.dispatch(state.tr.setSelection(TextSelection.create(state.doc, 2)));
  view.pasteHTML(innerHTML);
  expect(show(view.state)).toBe("o / | / ne /  /  / two");
  view.pasteHTML(innerHTML);
  expect(show(view.state)).toBe("o /  / | / ne /  /  / two");
});

test("plain text keeps words apart as tabs and line breaks do, and has no numbers of notes", () => {
  const inline = [text("a"), nodes.tab.create(), text("b"), nodes.hardBreak.create(), text("c")];
  const note = text("10001", { footnoteRef: { id: "10001" } });
  const view = viewOf(nodes.doc.create(null, [paragraph(...inline), paragraph(text("d"), note)]));
  // The tab gives "\t", while the line break and the end of the paragraph each give a single "\n".
  // The number 10001 leaves no trace behind "d".
  expect(view.serializeForClipboard(view.state.selection.content()).text).toBe("a\tb\nc\nd");
});

test("text behind the caret stays out of a table whose first cells are pasted with text", () => {
  const cells = [paragraph(text("b")), paragraph(text("c"))].map((one) =>
    nodes.tableCell.create(null, one),
  );
  const table = nodes.table.create(null, nodes.tableRow.create(null, cells));
  const view = viewOf(nodes.doc.create(null, [paragraph(text("a")), table, paragraph(text("xy"))]));
  const select = (anchor: number, head?: number) =>
    view.dispatch(view.state.tr.setSelection(TextSelection.create(view.state.doc, anchor, head)));
  // Position 1 is before "a" and 8 is behind "b" in the first cell. "a" takes up 0 to 3 and the
  // table 3 to 17, so 19 below lies between "x" and "y". The copy thus ends within an open cell,
  // and "y" must land in a paragraph behind the table instead of in that cell.
  select(1, 8);
  const { innerHTML } = view.serializeForClipboard(view.state.selection.content()).dom;
  select(19);
  view.pasteHTML(innerHTML);
  expect(view.state.doc.children.map((node) => node.textContent)).toEqual([
    "a",
    "bc",
    "xa",
    "b",
    "y",
  ]);
});

const title = p({ styleId: "Title" }, "[One");
const gone = marked("gone", { deletion: { revisionId: 1, author: "Ann" } });
const shownGone = "<deletion{revisionId:1,author:Ann}>gone</>";

// Brackets mark what is cut, a bar the caret, and " / " the border of two paragraphs. A paragraph
// selected as a whole stays one when it is pasted at the start of another, but flows into the text
// when pasted in its middle. A section break stays in its place in an emptied paragraph.
test.each<[string, (string | Node)[], number, string]>([
  ["a chapter before a text", [title, "two]", "xy"], 0, "One{styleId:Title} / two| / xy"],
  ["a chapter into a text", [title, "two]", "xy"], 1, "x / One{styleId:Title} / two| / y"],
  ["a chapter up to the next one", [title, "two", "]xy"], 2, "xy / One{styleId:Title} / two|"],
  [
    "a part up to a chapter into a text",
    ["o[ne", p({ styleId: "Title" }, "]"), "xy"],
    1,
    "o / xne / |y",
  ],
  ["a paragraph before a text", ["[one]", "xy"], 0, "one| / xy"],
  ["a paragraph into a text", ["[one]", "xy"], 1, "xone|y"],
  [
    "the last paragraph of a section",
    [p({ sectionBreakType: "nextPage" }, "[one]"), "xy"],
    0,
    "{sectionBreakType:nextPage} / one| / xy",
  ],
  [
    "the last paragraph of a section, back to its place",
    [p({ sectionBreakType: "nextPage" }, "[one]"), "xy"],
    -2,
    "one| / {sectionBreakType:nextPage} / xy",
  ],
  ["a word before a text", ["o[ne]", "xy"], 0, "o / ne|xy"],
  ["a paragraph beside deleted words", [p({}, gone, "[one]"), "xy"], 0, `${shownGone} / one| / xy`],
  ["a paragraph to deleted words", ["[one]", p({}, gone)], 0, `${shownGone} / one|`],
])("%s is cut and pasted", (_what, blocks, place, expected) => {
  const view = new EditorView(null, { ...editingProps, state: stateOf(...blocks) });
  const clipboardData = new DataTransfer();
  view.dom.dispatchEvent(new ClipboardEvent("cut", { clipboardData, cancelable: true }));
  const { doc, tr } = view.state;
  // Counted from the end, after the cut, so what was removed before it doesn't matter. Behind the
  // last paragraph "xy", 0 is before "x", 1 between the letters and 2 after "y"; -2 is the end of
  // the paragraph before it. In the last case, 0 falls between "go" and "ne".
  view.dispatch(tr.setSelection(TextSelection.create(doc, doc.content.size - 3 + place)));
  view.dom.dispatchEvent(new ClipboardEvent("paste", { clipboardData, cancelable: true }));
  expect(show(view.state)).toBe(expected);
});

test("what is deleted already is not copied", () => {
  // Here the ends of the paragraphs are deleted as well as some of their words. What is left, "one
  // " and "four", is therefore copied as one paragraph.
  const end = { markChange: { type: "deletion", info: { id: 1, author: "Ann" } } } as const;
  const gone = { deletion: { revisionId: 1, author: "Ann" } };
  const state = stateOf(
    p(end, "[one ", marked("two", gone)),
    p(end, marked("three", gone), "four]"),
  );
  const view = new EditorView(null, { ...editingProps, state });
  const { dom, text } = view.serializeForClipboard(state.selection.content());
  expect([dom.childElementCount, dom.textContent, text]).toEqual([1, "one four", "one four"]);
});

// Equal letters stand for one merged cell. Whole rows go in front of the row with the caret, or in
// front of all rows that a merged cell holds together: "a b" can't come between the two rows of
// "c". A part of a row leaves its cell empty and is pasted as text, which makes "d" into "da".
test.each([
  ["a row into another", "a b / c d / e f", "a…b", "f", "c d / a b / e f"],
  ["the last rows into the first", "a b / c d / e f", "c…f", "a", "c d / e f / a b"],
  ["a row into one with a merged cell", "a b / c d / c e", "a…b", "e", "a b / c d / c e"],
  ["a row with merged cells", "a a / b c / d e", "a…a", "e", "b c / a a / d e"],
  ["a part of a row", "a b / c d", "a…a", "d", "1 b / c da"],
])("%s is cut and pasted", (_what, drawing, cells, place, expected) => {
  const view = new EditorView(null, {
    ...editingProps,
    state: stateAt(drawnTable(drawing), cells),
  });
  const clipboardData = new DataTransfer();
  view.dom.dispatchEvent(new ClipboardEvent("cut", { clipboardData, cancelable: true }));
  // A second state is built around the table only to find the position of the cell by its letter.
  // It fits the view because the table is the second block in both.
  const { selection } = stateAt(view.state.doc.child(1), place);
  view.dispatch(view.state.tr.setSelection(TextSelection.create(view.state.doc, selection.anchor)));
  view.dom.dispatchEvent(new ClipboardEvent("paste", { clipboardData, cancelable: true }));
  expect(drawTable(view.state.doc.child(1))).toBe(expected);
});

test("a copied note is a note of its own", () => {
  const note = { footnoteRef: { id: "1", noteType: "footnote" } };
  const state = stateOf(p({}, "[", marked("1]", note), " a"));
  const view = new EditorView(null, { ...editingProps, state });
  const { dom } = view.serializeForClipboard(state.selection.content());
  expect(dom.textContent).toBe(""); // other programs would show the number
  view.dispatch(state.tr.setSelection(TextSelection.create(state.doc, 4)));
  view.pasteHTML(dom.innerHTML);
  // The paragraph now has three texts: the note, " a" and its copy. The copy gets a new id, which
  // is also its text, and remembers in `copyOf` where it came from.
  const [source, , copy] = view.state.doc.firstChild?.children ?? [];
  expect(source?.marks[0]?.attrs).toMatchObject({ id: "1", copyOf: null });
  expect(copy?.marks[0]?.attrs).toMatchObject({ id: copy?.text, copyOf: "1" });
  expect(copy?.text).not.toBe("1");
});

test("text from elsewhere looks like that into which it is pasted", () => {
  const large = { fontSize: { size: 28 } };
  const state = stateOf(p({ styleId: "Body", _styleFormatting: {} }, marked("one|", large)));
  const view = new EditorView(null, { ...editingProps, state });
  // The first paragraph continues the line at the caret, and the second becomes a new one. Both
  // take the font size and the style found there.
  view.pasteHTML("<p>two</p><p>three</p>");
  expect(show(view.state)).toBe(
    "<fontSize{size:28}>onetwo</>{styleId:Body} / <fontSize{size:28}>three|</>{styleId:Body}",
  );
});

/** The document as text, each piece followed by its marks. */
function describe(node: Node): string {
  // Attributes of nodes are not shown, so a test that depends on one has to look at it separately.
  if (!node.isText) return `${node.type.name}(${node.children.map(describe).join(" ")})`;
  const marks = node.marks.map(({ type, attrs }) => {
    // Values are listed without their names, and null is left out: an underline with nothing but
    // its style reads "underline single".
    const values = Object.values(attrs).filter((value) => value !== null);
    return [type.name, ...values].join(" ");
  });
  return `"${node.text}"${marks.length ? `[${marks.join(", ")}]` : ""}`;
}

// Colors, sizes, fonts and alignment fall away; bold, superscript, underline, strike and links
// stay. Items of lists become paragraphs that begin with their bullet or number and a tab. Weight
// goes by the style before the element, so a <b> with normal weight makes nothing bold.
test.each([
  [
    "a word processor",
    `<html><head><style>p.MsoNormal {color:red}</style></head><body lang=EN-GB>
     <p class=MsoNormal style='text-align:center;background:silver'><b><span
     style='font-size:16.0pt;font-family:"Book Antiqua",serif;color:#1F4E79'>One</span></b><o:p></o:p></p>
     <table><tr><td style='background:#eee'><p><span style='background:yellow'>a</span><sup>2</sup>
     </p></td></tr></table></body></html>`,
    `paragraph("One"[bold]) ` + `table(tableRow(tableCell(paragraph("a" "2"[superscript]))))`,
  ],
  [
    "a web page",
    `<h2 style="font-weight: 600">Head</h2><div>Hello <span style="color: rgb(32, 33, 34);
     font-size: 14px; background-color: rgb(255, 255, 255)">there</span>,
     <a href="https://a.org/" title="T" style="color: #abcdef">link</a><br>next</div>
     <ul><li>x</li><li>y<ol><li>z</li></ol></li></ul><hr><pre>1\n2</pre>`,
    `paragraph("Head"[bold]) paragraph("Hello there, " ` +
      `"link"[hyperlink https://a.org/] hardBreak() "next") paragraph("•" tab() "x") ` +
      `paragraph("•" tab() "y") paragraph("1." tab() "z") paragraph() paragraph("1") paragraph("2")`,
  ],
  [
    "an online editor, which wraps everything in a <b>",
    `<b style="font-weight:normal"><p><span style="background-color:#00ff00;font-weight:400;
     text-decoration:underline line-through">a</span></p></b>`,
    `paragraph("a"[underline single, strike false])`,
  ],
])("takes text from %s without its looks", (_program, html, expected) => {
  expect(describe(paste(html))).toBe(`doc(${expected})`);
});

test("pasted attributes cannot become markup, scripts or broken files", () => {
  // The HTML bears no secret of a copy, so its labels must count for nothing. The link, the field
  // and the formula leave only their text, while the picture and the shape leave none.
  const pasted = paste(
    `<p data-copied='paragraph [{"tabs":1},{}]' data-pm-slice='0 0 ["table",{"width":1}]'>
     <a href="javascript:alert(1)">a</a><img src="https://a.org/b.png">
     <span class="docx-field" data-field-type="PAGE" data-instruction="DDEAUTO cmd">b</span>
     <span class="docx-shape" data-transform="none;background:url(a)"></span>
     <span class="docx-math" data-omml-xml="<m:oMath><w:object/></m:oMath>">c</span></p>`,
  );
  expect(describe(pasted)).toBe('doc(paragraph("a b c"))');
  // `describe` would not show it if the label had set the tabs to 1.
  expect(pasted.firstChild?.attrs.tabs).toBeNull();
});

test("only the latest copy is pasted with all that its labels hold", () => {
  const doc = nodes.doc.create(null, nodes.paragraph.create({ tabs: [] }, text("a")));
  const copy = () => {
    const view = viewOf(doc);
    return view.serializeForClipboard(view.state.selection.content()).dom.innerHTML;
  };
  // Both copies exist before the first paste. The second has renewed the secret, so the older HTML
  // no longer holds the current one: its text is still pasted, but its empty list of tabs falls
  // back to null.
  const [older, latest] = [copy(), copy()];
  expect([older, latest].map((html) => paste(html).firstChild?.attrs.tabs)).toEqual([null, []]);
});
