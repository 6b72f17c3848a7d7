const listeners = new Set<() => void>();

/** Lets the editor show what the analysis has found. */
export function showAnalysisResults(): void {
  for (const listener of listeners) listener();
}

/** For who shows it. Gives back the function that ends this. */
export function onShowAnalysisResults(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
