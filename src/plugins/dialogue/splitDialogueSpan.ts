import type { TextRange } from "../overlays/text/textChange";
import type { DialogueSpan } from "./findDialogue";

/** Document positions in one drawn piece of a quotation. */
const MAX_DIALOGUE_HIGHLIGHT_RANGE = 220;
/** A piece ends with a sentence, or else with a word, unless it would be shorter than these shares. */
const MIN_SENTENCE_SHARE = 0.45;
const MIN_WORD_SHARE = 0.55;

const SENTENCE_ENDS = [". ", "? ", "! ", "; "];

/** So that a long speech is drawn only where the author reads it. */
export function splitDialogueSpan({ from, to, text }: DialogueSpan): TextRange[] {
  const pieces: TextRange[] = [];
  let start = from;
  while (to - start > MAX_DIALOGUE_HIGHLIGHT_RANGE) {
    const end = start + findPieceLength(text.slice(start - from));
    pieces.push({ from: start, to: end });
    start = end;
  }
  if (start < to) pieces.push({ from: start, to });
  return pieces;
}

function findPieceLength(text: string): number {
  const longest = text.slice(0, MAX_DIALOGUE_HIGHLIGHT_RANGE);
  const sentenceEnd = Math.max(...SENTENCE_ENDS.map((end) => longest.lastIndexOf(end)));
  if (sentenceEnd > MAX_DIALOGUE_HIGHLIGHT_RANGE * MIN_SENTENCE_SHARE) return sentenceEnd + 2;
  const wordEnd = longest.lastIndexOf(" ");
  if (wordEnd > MAX_DIALOGUE_HIGHLIGHT_RANGE * MIN_WORD_SHARE) return wordEnd + 1;
  return MAX_DIALOGUE_HIGHLIGHT_RANGE;
}
