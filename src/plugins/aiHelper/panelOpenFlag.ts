import { Listeners } from "../../model/Listeners";

let isOpen = false;
const listeners = new Listeners();

/** Whether the helper's panel is to be there. */
export const getAiHelperPanelOpen = (): boolean => isOpen;

/** Gives back the function that ends it. */
export const subscribeAiHelperPanelOpen = listeners.add;

export function notifyPanelOpen(isOpenNow: boolean): void {
  if (isOpenNow === isOpen) return;
  isOpen = isOpenNow;
  listeners.tell();
}
