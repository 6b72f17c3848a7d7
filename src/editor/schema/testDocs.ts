import type { Attrs, Mark, Node } from "prosemirror-model";
import { EditorState, TextSelection } from "prosemirror-state";
import { Transform } from "prosemirror-transform";
import type { EditorCommand } from "./base/extension";
import type { ParagraphAttrs } from "./base/nodeAttrs";
import { schema, singletonManager } from "./schema";

// Small documents for tests, written and shown as text. "|" is the cursor; "[" and "]" enclose the
// selected text.

/** A paragraph with attributes. */
export const p = (attrs: Partial<ParagraphAttrs>, ...content: (string | Node)[]): Node =>
  schema.node(
    "paragraph",
    attrs,
    content.filter(Boolean).map((one) => (typeof one === "string" ? schema.text(one) : one)),
  );

/** Text with marks, such as `marked("a", { bold: {} })`. */
export const marked = (text: string, marks: Record<string, Attrs>): Node =>
  schema.text(
    text,
    Object.entries(marks).map(([name, attrs]) => schema.mark(name, attrs)),
  );

/** A table of one row, each cell with one paragraph. */
export const row = (...cells: (string | Node)[]): Node =>
  schema.node("table", null, [
    schema.node(
      "tableRow",
      null,
      cells.map((cell) => schema.node("tableCell", null, toBlock(cell))),
    ),
  ]);

const toBlock = (block: string | Node) => (typeof block === "string" ? p({}, block) : block);

export function stateOf(...blocks: (string | Node)[]): EditorState {
  const tr = new Transform(schema.node("doc", null, blocks.map(toBlock)));
  const places: number[] = [];
  tr.doc.descendants((node, pos) => {
    for (const { index } of node.text?.matchAll(/[|[\]]/g) ?? []) {
      places.push(pos + index - places.length);
    }
  });
  for (const place of places) tr.delete(place, place + 1);
  const [anchor = 1, head = anchor] = places;
  return EditorState.create({
    doc: tr.doc,
    selection: TextSelection.create(tr.doc, anchor, head),
    plugins: [...singletonManager.getPlugins()],
  });
}

/** The state after the command, or null when it declines. */
export function run(state: EditorState, command: EditorCommand): EditorState | null {
  let after = state;
  const applies = command(state, (tr) => {
    after = state.apply(tr);
  });
  return applies ? after : null;
}

/** Each paragraph with the marks before their text and the attributes that are set behind it. */
export function show(state: EditorState | null | undefined): string {
  if (!state) return "declined";
  const { doc, selection } = state;
  const tr = new Transform(doc);
  if (selection instanceof TextSelection) {
    const { $from, $to, empty } = selection;
    // With the marks of the text at its side a sign does not divide it.
    const sign = (text: string, besides: Node | null) => schema.text(text, besides?.marks);
    if (!empty) tr.insert($to.pos, sign("]", $to.nodeBefore));
    const [near, far] = empty ? [$from.nodeBefore, $from.nodeAfter] : [$from.nodeAfter, null];
    tr.insert($from.pos, sign(empty ? "|" : "[", near ?? far));
  }
  return tr.doc.children.map(showNode).join(" / ");
}

function showNode(node: Node): string {
  const content = node.children.map(showNode);
  if (node.type.name === "paragraph") return content.join("") + showSet(node);
  if (!node.isText) return `${node.type.name}(${content.join(" / ")})`;
  const marks = node.marks.map((mark) => mark.type.name + showSet(mark));
  return marks.length > 0 ? `<${marks.join(" ")}>${node.text}</>` : (node.text ?? "");
}

function showSet({ type, attrs }: Node | Mark): string {
  const set = Object.entries(attrs).filter(
    ([name, value]) =>
      value !== null && value !== type.spec.attrs?.[name]?.default && !name.startsWith("_"),
  );
  return set.length > 0 ? JSON.stringify(Object.fromEntries(set)).replaceAll('"', "") : "";
}
