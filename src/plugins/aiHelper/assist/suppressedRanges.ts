import type { TextRange } from "../../overlays/text/textChange";

const MAX_DISMISSED = 50;

/** By place, the passages for which the author wanted no help; the oldest first. */
const dismissed = new Map<string, string>();

const keyOf = ({ from, to }: TextRange) => `${from}:${to}`;

/** Remembers that the author has dismissed the helper here. */
export function suppressRange(range: TextRange, text: string): void {
  dismissed.set(keyOf(range), text);
  const [oldest] = dismissed.keys();
  if (dismissed.size > MAX_DISMISSED && oldest !== undefined) dismissed.delete(oldest);
}

/** Only as long as neither the place nor the text is another. */
export function isRangeSuppressed(range: TextRange, text: string): boolean {
  const key = keyOf(range);
  const isSame = dismissed.get(key) === text;
  if (!isSame) dismissed.delete(key);
  return isSame;
}
