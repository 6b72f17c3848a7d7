import { commonStretches } from "./commonStretches";
import type { RunContent } from "./paragraph";

/**
 * Edits of texts in runs. Each new text knows which of its characters stood in a text that was read,
 * so that saving finds them in the file again.
 */

export type Text = Extract<RunContent, { type: "text" }>;

/** `length` characters that stood at `from` in the text `source` and stand at `at` now. */
export type KeptStretch = Readonly<{ source: Text; from: number; at: number; length: number }>;

const keptStretches = new WeakMap<Text, readonly KeptStretch[]>();

/** In order. A text that no edit has made is its own source. */
export const keptStretchesOf = (text: Text): readonly KeptStretch[] =>
  keptStretches.get(text) ?? [{ source: text, from: 0, at: 0, length: text.text.length }];

/** The text from `start` up to, not including, `end`; itself when that is all of it. */
export function cutText(text: Text, start: number, end = text.text.length): Text {
  if (start <= 0 && end >= text.text.length) return text;
  const stretches = keptStretchesOf(text).flatMap((stretch): KeptStretch[] => {
    const from = Math.max(stretch.at, start);
    const length = Math.min(stretch.at + stretch.length, end) - from;
    if (length <= 0) return [];
    return [{ ...stretch, from: stretch.from + from - stretch.at, at: from - start, length }];
  });
  return remember({ ...text, text: text.text.slice(start, end) }, stretches);
}

export const joinTexts = (first: Text, second: Text): Text =>
  remember({ ...first, text: first.text + second.text }, [
    ...keptStretchesOf(first),
    ...moveBy(first.text.length, keptStretchesOf(second)),
  ]);

/** The text as `present`. What both have in common stays. */
export const changeText = (text: Text, present: string): Text =>
  remember(
    { ...text, text: present },
    commonStretches(text.text, present).flatMap(({ before, after, length }) =>
      moveBy(after, keptStretchesOf(cutText(text, before, before + length))),
    ),
  );

const moveBy = (distance: number, stretches: readonly KeptStretch[]) =>
  stretches.map((stretch) => ({ ...stretch, at: stretch.at + distance }));

function remember(text: Text, stretches: readonly KeptStretch[]): Text {
  keptStretches.set(text, stretches);
  return text;
}
