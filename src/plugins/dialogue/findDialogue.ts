import { getHitRange, type PositionMap } from "../overlays/text/flattenText";
import type { TextRange } from "../overlays/text/textChange";

/** A quotation with its marks. */
export interface DialogueSpan extends TextRange {
  text: string;
}

// A speech over several paragraphs opens each of them and is closed only in the last: what is left
// open ends with its paragraph. An inch mark opens nothing. German quotations close with “.
const QUOTATIONS =
  /(?<!\d)"[^"\u2029]*"|(?<![^\s(—–])"(?=\S)[^"\u2029]*|“[^”\u2029]*”?|„[^“”\u2029]*[“”]?/g;
const MARKS = /^["“„]|["“”]$/g;

/** `combined` and `posMap` are a flattened text. Quotations without words are none. */
export function findDialogue(combined: string, posMap: PositionMap): DialogueSpan[] {
  const spans: DialogueSpan[] = [];
  for (const { 0: text, index } of combined.matchAll(QUOTATIONS)) {
    if (text.replace(MARKS, "").trim() === "") continue;
    spans.push({ ...getHitRange(posMap, index, index + text.length), text });
  }
  return spans;
}
