import type { Transaction } from "prosemirror-state";
import { paragraphAttrs } from "../../../editor/schema/base/nodeAttrs";
import { splitParagraph } from "../../../editor/schema/paragraphs/splitParagraph";
import { commonStretches } from "../../../model/commonStretches";
import type { TextRange } from "../../overlays/text/textChange";
import { assignPieces } from "./assignPieces";
import { listLines, type PassageLine, readPassage } from "./Passage";

/** Makes the range say the new paragraphs, and changes only the words that differ. */
export function rewritePassage(
  tr: Transaction,
  range: TextRange,
  paragraphs: readonly string[],
): void {
  const passage = readPassage(tr.doc, range);
  const lines = listLines(passage);
  const oldTexts = lines.map(({ text }) => text);
  const texts = paragraphs.length > 0 ? assignPieces(oldTexts, paragraphs) : [];
  // Back to front, so that the positions still to come stay valid.
  for (const [index, line] of [...lines.entries()].reverse()) {
    const text = texts[index] ?? "";
    for (const edit of listEdits(line, text, passage.positions).reverse()) {
      applyEdit(tr, edit);
    }
    const isNeeded = text !== "" || (paragraphs.length === 0 && index === 0);
    if (!isNeeded) removeBlankParagraph(tr, passage.positions[line.start] ?? 0);
  }
}

/** New text in the place of old one, both in one paragraph. */
interface Edit {
  /** Where the old text stands: in several pieces around the numbers of notes. Or none. */
  old: readonly TextRange[];
  /** Where the new text goes. */
  pos: number;
  /** Each line break in it ends a paragraph. */
  text: string;
  /** The letters that the new text looks like, where they look the same. */
  models: readonly [number, number];
}

function listEdits(line: PassageLine, text: string, positions: readonly number[]): Edit[] {
  const own = positions.slice(line.start, line.start + line.text.length);
  const posOf = (index: number) => own[Math.min(Math.max(index, 0), own.length - 1)] ?? 0;
  const end = { before: line.text.length, after: text.length, length: 0 };
  let before = 0;
  let after = 0;
  return [...commonStretches(line.text, text), end].flatMap((common) => {
    const [from, to] = [before, common.before];
    const newText = text.slice(after, common.after);
    before = common.before + common.length;
    after = common.after + common.length;
    if (from === to && !newText) return [];
    const old = joinPositions(own.slice(from, to));
    const models = from < to ? ([from, to - 1] as const) : ([from - 1, from] as const);
    const pos = old[0]?.from ?? (from > 0 ? posOf(from - 1) + 1 : posOf(0));
    return { old, pos, text: newText, models: [posOf(models[0]), posOf(models[1])] };
  });
}

function joinPositions(positions: readonly number[]): TextRange[] {
  const ranges: TextRange[] = [];
  for (const pos of positions) {
    const last = ranges.at(-1);
    if (last?.to === pos) last.to++;
    else ranges.push({ from: pos, to: pos + 1 });
  }
  return ranges;
}

function applyEdit(tr: Transaction, edit: Edit): void {
  const { schema } = tr.doc.type;
  const [marks, others] = edit.models.map((pos) => tr.doc.nodeAt(pos)?.marks ?? []);
  const look = marks?.filter((mark) => mark.isInSet(others ?? [])) ?? [];
  for (const { from, to } of edit.old.toReversed()) tr.delete(from, to);
  for (const [index, piece] of [...edit.text.split("\n").entries()].reverse()) {
    if (piece) tr.insert(edit.pos, schema.text(piece, look));
    if (index > 0) splitParagraph(tr, edit.pos);
  }
}

/** The place of a paragraph of which nothing is left. The end of a section stays. */
function removeBlankParagraph(tr: Transaction, pos: number): void {
  const $pos = tr.doc.resolve(pos);
  const { parent } = $pos;
  const isBlank = parent.children.every((node) => node.isText && !node.text?.trim());
  const isAlone = $pos.node(-1).childCount === 1;
  if (isBlank && !isAlone && !paragraphAttrs(parent).sectionBreakType) {
    tr.delete($pos.before(), $pos.after());
  }
}
