import { closeHistory } from "prosemirror-history";
import type { Node } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import type { Transform } from "prosemirror-transform";
import { changeBlocks } from "../../schema/base/changeBlocks";
import { TextsStep } from "../../schema/base/TextsStep";
import { makeMarkAttrs } from "../../state/changes/revisions";
import { SUGGESTION_META, suggestionModeKey } from "../../state/changes/suggestionMode";
import { markTextAsDeleted } from "../../state/changes/suggestReplacement";
import type { PageMatch } from "./findOnPages";

/**
 * Puts other words in the place of matches, which are in the order of the text. One undo takes all of
 * it back. What stands between the letters of a match stays.
 */
export function replaceMatches(
  state: EditorState,
  matches: readonly PageMatch[],
  replacement: string,
): Transaction {
  const tr = closeHistory(state.tr);
  const first = matches[0]?.[0];
  const last = matches.at(-1)?.at(-1);
  if (!first || !last) return tr;
  const mode = suggestionModeKey.getState(state);
  if (mode?.active) tr.setMeta(SUGGESTION_META, true);
  const replace = mode?.active ? suggestTexts(mode.author) : replaceTexts;

  let next = 0;
  let blockStart = state.doc.resolve(first.from).before(1);
  changeBlocks(tr, first.from, last.to, (part) => {
    const blockEnd = blockStart + part.doc.content.size;
    const start = next;
    while ((matches[next]?.[0]?.from ?? blockEnd) < blockEnd) next++;
    const moved = matches
      .slice(start, next)
      .map((ranges) =>
        ranges.map(({ from, to }) => ({ from: from - blockStart, to: to - blockStart })),
      );
    if (moved.length > 0) replace(part, moved, replacement);
    blockStart = blockEnd;
  });
  return tr;
}

type Replace = (part: Transform, matches: readonly PageMatch[], replacement: string) => void;

const replaceTexts: Replace = (part, matches, replacement) => {
  const edits = matches.flatMap((ranges) =>
    ranges.map((range, index) => ({ ...range, text: index === 0 ? replacement : "" })),
  );
  part.step(new TextsStep(edits));
};

/** As a tracked change: the old words stay before the new ones, marked as deleted. */
const suggestTexts =
  (author: string): Replace =>
  (part, matches, replacement) => {
    const { schema } = part.doc.type;
    // Back to front, so that the positions still to come stay valid.
    for (const match of matches.toReversed()) {
      const text = textLike(part, match[0]?.from ?? 0, replacement);
      const insertion = schema.mark("insertion", makeMarkAttrs(author));
      if (text) part.insert(match.at(-1)?.to ?? 0, text.mark(insertion.addToSet(text.marks)));
      const attrs = makeMarkAttrs(author);
      for (const { from, to } of match.toReversed()) markTextAsDeleted(part, from, to, attrs);
    }
  };

/** Null for no text at all. */
const textLike = ({ doc }: Transform, pos: number, text: string): Node | null =>
  text ? doc.type.schema.text(text, doc.nodeAt(pos)?.marks) : null;
