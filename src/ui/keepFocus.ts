import type { MouseEvent } from "react";

const TAKES_TEXT = "input, textarea, select, [contenteditable]";

/**
 * Lets the text keep the caret and the selection while a control is pressed. Fields get the focus
 * all the same, and so does whatever a control shows elsewhere on the page.
 */
export function keepFocus(event: MouseEvent): void {
  const { target, currentTarget } = event;
  if (!(target instanceof Element) || !currentTarget.contains(target)) return;
  if (!target.closest(TAKES_TEXT)) event.preventDefault();
}
