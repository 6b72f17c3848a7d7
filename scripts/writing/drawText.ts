import type { Node } from "prosemirror-model";

/**
 * An editing document as text in which every position has a character: "¶One\n¶Two\n" are two
 * paragraphs. Runs in the page as well, so it uses nothing from outside.
 */
export function drawText(node: Node): string {
  const edges: Record<string, string> = {
    doc: "",
    paragraph: "¶\n",
    table: "╔╝",
    tableRow: "├┤",
    tableCell: "│¦",
    tableHeader: "│¦",
    textBox: "▛▟",
    sdt: "⟦⟧",
  };
  const leaves: Record<string, string> = { tab: "→", hardBreak: "↵", image: "▣", pageBreak: "═" };
  const { text, marks } = node;
  if (text && !marks.some(({ type }) => type.name === "footnoteRef")) return text;
  // A note's number is one thing, which the first digit stands for: "¹₂" is note 12.
  const drawDigit = (digit: string, place: number) =>
    (place === 0 ? "⁰¹²³⁴⁵⁶⁷⁸⁹" : "₀₁₂₃₄₅₆₇₈₉").charAt(Number(digit));
  if (text) return text.replace(/\d/g, drawDigit);
  const edge = edges[node.type.name];
  // The caret passes what can't be selected, such as a field, like a letter.
  const leaf = node.type.spec.selectable === false ? "◇" : "◆";
  if (edge === undefined) return leaves[node.type.name] ?? leaf;
  const level = node.attrs.numPr?.numId ? (node.attrs.numPr.ilvl ?? 0) : -1;
  const start = level < 0 ? edge.slice(0, 1) : "①②③④⑤⑥⑦⑧⑨".charAt(level);
  return start + node.children.map(drawText).join("") + edge.slice(1);
}
