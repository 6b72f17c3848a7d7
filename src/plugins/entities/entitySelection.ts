import type { EntityMatch } from "./findEntities";

type SelectionListener = (match: EntityMatch | null) => void;

const listeners = new Set<SelectionListener>();

/** Tells which mention the author has clicked; null when the selection is taken back. */
export function onEntitySelection(listener: SelectionListener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function emitEntitySelection(match: EntityMatch | null): void {
  for (const listener of listeners) listener(match);
}
