let isOpen = false;
const listeners = new Set<() => void>();

/** Whether the helper's panel is to be there. */
export const getAiHelperPanelOpen = (): boolean => isOpen;

/** Gives back the function that ends it. */
export function subscribeAiHelperPanelOpen(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function notifyPanelOpen(isOpenNow: boolean): void {
  if (isOpenNow === isOpen) return;
  isOpen = isOpenNow;
  for (const listener of listeners) listener();
}
