import type { Node, ResolvedPos } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { type Mappable, ReplaceStep, StepMap } from "prosemirror-transform";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { setParagraphAttrs } from "../../schema/base/selectedParagraphs";
import { withoutDeleted } from "../../schema/input/withoutDeleted";
import { type Revisions, suggestReplacement } from "./suggestReplacement";
import { caretNear, inlineStretches } from "./textRanges";

/**
 * Takes back what the transactions have done to the text, and does it again as suggestions. `tr` begins at the document
 * behind them. Formatting stays as it is.
 */
export function suggestEdits(
  tr: Transaction,
  transactions: readonly Transaction[],
  revisions: Revisions,
): void {
  const { before, after, edits } = listEdits(transactions);
  if (edits.length === 0) return;
  const { selection } = tr;
  /** What came, from a place in it on. Only blocks hold words that were deleted before; others just look like them. */
  const newContent = ({ start, end }: Change, from: number) => {
    const content = after.slice(from, end);
    return after.resolve(start).parent.inlineContent ? content : withoutDeleted(content);
  };
  const done: { edit: Edit; text: Change; end: number; stepCount: number }[] = [];
  /** The paragraph in which the edit behind begins, and how it ends now. */
  let next: { start: number; end: ParagraphEnd } | undefined;
  // Back to front, so that the positions still to come stay valid.
  for (const edit of edits.toReversed()) {
    const { from, to, start, end, texts } = edit;
    const moved = start - from;
    const [$from, $to] = [before.resolve(from), before.resolve(to)];
    tr.step(new ReplaceStep(start, end, before.slice(from, to)));
    const isWithinOne =
      $from.sameParent($to) && after.resolve(start).sameParent(after.resolve(end));
    if (!isWithinOne) {
      // The look of paragraphs that were divided or joined is no formatting by the author.
      for (const { parent, pos } of [$from, $to]) {
        if (!parent.isTextblock) continue;
        const $paragraph = tr.doc.resolve(pos + moved);
        const changedEnd = next?.start === $paragraph.start() - moved ? next.end : null;
        setParagraphAttrs(tr, $paragraph.before(), { ...paragraphAttrs(parent), ...changedEnd });
      }
    }
    for (const text of texts.toReversed()) {
      const range = { from: text.from + moved, to: text.to + moved };
      const newEnd = suggestReplacement(tr, range, newContent(text, text.start), revisions);
      done.push({ edit, text, end: newEnd, stepCount: tr.steps.length });
    }
    if (!isWithinOne && $from.parent.isTextblock) {
      next = { start: $from.start(), end: endOf(tr.doc.resolve(start).parent) };
    }
  }

  const map = (pos: number, assoc?: number) => {
    // What stands behind a text in the same edit was put back, and is as far from it as before.
    const place = done.find(({ edit, text }) => text.start <= pos && pos <= edit.end);
    if (!place) return tr.mapping.map(pos, assoc);
    const { text, end, stepCount } = place;
    const distance = pos < text.end ? newContent(text, pos).size : text.end - pos;
    return tr.mapping.slice(stepCount).map(end - distance, assoc);
  };
  const mapping: Mappable = {
    map,
    mapResult: (pos, assoc) =>
      Object.assign(tr.mapping.mapResult(pos, assoc), { pos: map(pos, assoc) }),
  };
  const mapped = selection.map(tr.doc, mapping);
  tr.setSelection(mapped.empty ? caretNear(tr.doc, mapped.head) : mapped);
}

/** Whether nothing went but ends of paragraphs, and nothing came. */
export function isOnlyJoining(transactions: readonly Transaction[]): boolean {
  const { before, edits } = listEdits(transactions);
  return edits.every(({ texts }) =>
    texts.every(
      ({ from, to, start, end }) => start === end && inlineStretches(before, from, to).length === 0,
    ),
  );
}

type ParagraphEnd = Pick<ParagraphAttrs, "markChange" | "sectionBreakType" | "sectionProperties">;

function endOf(paragraph: Node): ParagraphEnd {
  const { markChange, sectionBreakType, sectionProperties } = paragraphAttrs(paragraph);
  return { markChange, sectionBreakType, sectionProperties };
}

/** What stands from `start` to `end` in the new document is in the place of `from` to `to` in the old one. */
interface Change {
  from: number;
  to: number;
  start: number;
  end: number;
}

/** All that has changed at one place, and the parts of it in which the text is another one. */
interface Edit extends Change {
  texts: readonly Change[];
}

function listEdits(transactions: readonly Transaction[]) {
  const before = transactions[0]!.before;
  const after = transactions.at(-1)!.doc;
  const found: { change: Change; edit: Edit }[] = [];
  mapOfText(transactions).forEach((from, to, start, end) => {
    let change = { from, to, start, end };
    let edit = alignEdit(before, after, change);
    for (let last = found.at(-1); last; last = found.at(-1)) {
      // What went and what came in its place are told apart by the steps only.
      const isOne = last.change.to === change.from && last.change.end === change.start;
      if (!isOne && last.edit.to <= edit.from) break;
      found.pop();
      const texts = [...last.edit.texts, ...edit.texts];
      const areApart = texts.every(({ from }, index) => (texts[index - 1]?.to ?? 0) <= from);
      change = { ...last.change, to, end };
      edit =
        !isOne && areApart
          ? { ...widest(last.edit, edit), texts }
          : alignEdit(before, after, change);
    }
    found.push({ change, edit });
  });
  const edits = found.map(({ edit }) => edit).filter(({ texts }) => texts.length > 0);
  return { before, after, edits };
}

function mapOfText(transactions: readonly Transaction[]): StepMap {
  let all = StepMap.empty;
  for (const { steps, docs, doc } of transactions) {
    for (const [index, step] of steps.entries()) {
      const map = step.getMap();
      const [before, after] = [docs[index] ?? doc, docs[index + 1] ?? doc];
      const isText = step instanceof ReplaceStep || !isNewLook(map, before, after);
      if (isText) all = all.compose(map);
    }
  }
  return all;
}

/** Whether paragraphs only got other attributes. That leaves all positions as they are. */
function isNewLook(map: StepMap, before: Node, after: Node): boolean {
  let isLook = true;
  map.forEach((from, to, start, end) => {
    const isSameSize = to - from === end - start;
    isLook &&= isSameSize && !hasLeaves(before, from, to) && !hasLeaves(after, start, end);
  });
  return isLook;
}

function hasLeaves(doc: Node, from: number, to: number): boolean {
  let found = false;
  doc.nodesBetween(from, to, ({ isLeaf }, pos) => {
    found ||= isLeaf && pos < to;
  });
  return found;
}

const widest = (one: Change, other: Change): Change => ({
  from: Math.min(one.from, other.from),
  to: Math.max(one.to, other.to),
  start: Math.min(one.start, other.start),
  end: Math.max(one.end, other.end),
});

function alignEdit(before: Node, after: Node, change: Change): Edit {
  const texts = findTexts(before, after, change);
  const edit = texts.reduce(widest, change);
  const $from = before.resolve(edit.from);
  const areCellsGone = isRow($from.parent) && edit.start === edit.end;
  if (!areCellsGone) return { ...edit, texts };
  // The cells that are left have taken their room.
  const depth = $from.depth - 1;
  const $start = after.resolve(edit.start);
  return {
    from: $from.before(depth),
    to: $from.after(depth),
    start: $start.before(depth),
    end: $start.after(depth),
    texts,
  };
}

const isRow = ({ type }: Node) => type.spec.tableRole === "row";

/** Both ends of each lie in paragraphs beside each other, or both between blocks. */
function findTexts(before: Node, after: Node, whole: Change): Change[] {
  const $from = before.resolve(whole.from);
  const $to = before.resolve(whole.to);
  const isOfBlocks = !$from.parent.inlineContent && $from.sameParent($to);
  if (isOfBlocks && isRow($from.parent)) return findCells(before, after, whole);
  if (isOfBlocks && (!isReplacement(whole) || canGo($to))) return [whole];
  const inner = withoutSameBorders(before, after, whole);
  const [$start, $end] = [after.resolve(whole.start), after.resolve(whole.end)];
  const isInText =
    areBeside(before.resolve(inner.from), before.resolve(inner.to)) &&
    areBeside(after.resolve(inner.start), after.resolve(inner.end));
  if (isInText) return [inner];
  // All blocks around it.
  const depth = Math.min($from.sharedDepth(whole.to), $start.sharedDepth(whole.end)) + 1;
  const ahead = ($pos: ResolvedPos) => ($pos.depth >= depth ? $pos.before(depth) : $pos.pos);
  const behind = ($pos: ResolvedPos) => ($pos.depth >= depth ? $pos.after(depth) : $pos.pos);
  const wider = { from: ahead($from), to: behind($to), start: ahead($start), end: behind($end) };
  return isRow($from.node(depth - 1)) ? findCells(before, after, wider) : [wider];
}

/** Cells come and go, and have other text in them. All else that becomes of them is formatting. */
function findCells(before: Node, after: Node, whole: Change): Change[] {
  if (!isReplacement(whole)) return [whole];
  const old = before.slice(whole.from, whole.to).content;
  const now = after.slice(whole.start, whole.end).content;
  if (old.childCount !== now.childCount) return [];
  let [pos, place] = [whole.from, whole.start];
  return old.content.flatMap((cell, index) => {
    const other = now.child(index);
    const [from, start] = [pos + 1, place + 1];
    pos += cell.nodeSize;
    place += other.nodeSize;
    if (cell.content.eq(other.content)) return [];
    return findTexts(before, after, { from, to: pos - 1, start, end: place - 1 });
  });
}

const isReplacement = ({ from, to, start, end }: Change) => from < to && start < end;

/** Without the ends and starts of blocks that are still there at its edges. */
function withoutSameBorders(before: Node, after: Node, change: Change): Change {
  let { from, to, start, end } = change;
  const isLeft = () => from < to && start < end;
  const isSame = (one: string | null, other: string | null) => one !== null && one === other;
  const next = (doc: Node, pos: number) => borderOf(doc.resolve(pos).nodeAfter);
  const last = (doc: Node, pos: number) => borderOf(doc.resolve(pos).nodeBefore);
  while (isLeft() && isSame(next(before, from), next(after, start))) {
    from++;
    start++;
  }
  while (isLeft() && isSame(last(before, to), last(after, end))) {
    to--;
    end--;
  }
  return { from, to, start, end };
}

/** What has its edge there, or "" for what is around it; null within a text. */
function borderOf(node: Node | null): string | null {
  if (!node) return "";
  return node.isLeaf ? null : node.type.name;
}

/** Whether the paragraph before the place has an end that can go: a cell, a section and a table's place keep it. */
const canGo = ({ nodeBefore, nodeAfter }: ResolvedPos): boolean =>
  !nodeBefore?.isTextblock ||
  nodeBefore.attrs.markChange?.type === "insertion" ||
  (nodeAfter?.isTextblock === true && !paragraphAttrs(nodeBefore).sectionBreakType);

const areBeside = ($from: ResolvedPos, $to: ResolvedPos) =>
  $from.sameParent($to) ||
  ($from.parent.isTextblock &&
    $to.parent.isTextblock &&
    $from.depth === $to.depth &&
    $from.start(-1) === $to.start(-1));
