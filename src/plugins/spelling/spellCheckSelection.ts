import type { Misspelling } from "./findMisspellings";

type SelectionListener = (misspelling: Misspelling) => void;

const listeners = new Set<SelectionListener>();

/** Tells which misspelling the author has clicked. Gives back the function that ends it. */
export function onSpellCheckSelection(listener: SelectionListener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function emitSpellCheckSelection(misspelling: Misspelling): void {
  for (const listener of listeners) listener(misspelling);
}
