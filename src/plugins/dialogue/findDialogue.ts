import { remember } from "../../model/remember";
import { sum } from "../../model/sum";
import { getHitRange, type PositionMap } from "../overlays/text/flattenText";
import type { TextRange } from "../overlays/text/textChange";

/** A quotation with its marks. */
export interface DialogueSpan extends TextRange {
  text: string;
}

// A speech over several paragraphs opens each of them and is closed only in the last: what is left
// open ends with its paragraph. An inch mark opens nothing. German quotations close with “.
const QUOTATIONS =
  /(?<!\d)"[^"\u2029]*"|(?<![^\s(—–])"(?=\S)[^"\u2029]*|“[^”\u2029]*”?|„[^“”\u2029]*[“”]?|«[^»\u2029]*»?|»[^«\u2029]*«|「[^」\u2029]*」?/g;
// Here an apostrophe looks like the end: a sign before it tells that it is, else the next mark has to do.
const SINGLE_QUOTATIONS =
  /‘(?:[^‘\u2029]*?[.,!?…—–-]’|[^‘’\u2029]*’)(?!\p{L})|(?<=^|\u2029)‘[^‘\u2029]*|(?<![^\s(—–"“])'(?=\S)(?:(?:(?!\s')[^\u2029])*?[.,!?…—–-]'|[^'\u2029]*')(?!\p{L})/gu;
const MARKS = /^["“„«»「‘']|["“”«»」’']$/g;

/** `combined` and `posMap` are a flattened text. Quotations without words are none. */
export function findDialogue(combined: string, posMap: PositionMap): DialogueSpan[] {
  const spans: DialogueSpan[] = [];
  for (const quotations of [QUOTATIONS, SINGLE_QUOTATIONS]) {
    for (const { 0: text, index } of combined.matchAll(quotations)) {
      if (text.replace(MARKS, "").trim() === "") continue;
      spans.push({ ...getHitRange(posMap, index, index + text.length), text });
    }
  }
  return spans;
}

/** What is said. Some books have it between double marks and others between single ones: those around the others. */
export const listSpeeches = remember((spans: readonly DialogueSpan[]): readonly DialogueSpan[] => {
  const isSingle = ({ text }: DialogueSpan) => /^[‘']/.test(text);
  const single = spans.filter(isSingle);
  const double = spans.filter((span) => !isSingle(span));
  const measure = (quotations: readonly DialogueSpan[]) =>
    sum(quotations.map(({ text }) => text.length));
  return measure(single) > measure(double) ? single : double;
});
