import type { MouseEvent } from "react";

const SLIDER = "[type='range']";
const TAKES_LETTERS = `input:not([type='checkbox'], ${SLIDER}), textarea, select, [contenteditable]`;

/**
 * Lets the keyboard stay in the text, or in a field, while the mouse presses what takes no letters.
 * Whatever a control shows elsewhere on the page has rules of its own.
 */
export function keepFocus(event: MouseEvent): void {
  const { target, currentTarget } = event;
  if (!(target instanceof Element) || !currentTarget.contains(target)) return;
  if (target.closest(TAKES_LETTERS)) return;
  const isSlider = target.matches(SLIDER);
  // These need the press, and with it the focus: to be dragged, to be selected, to press for another.
  if (isSlider || target.closest("label") || isText(target)) giveBackFocus(isSlider);
  else event.preventDefault();
}

const isText = (target: Element): boolean =>
  !target.closest("button, a") && [...target.childNodes].some((node) => node instanceof Text);

/** As soon as the mouse is released; selected words stay so until the author types on. */
function giveBackFocus(isSlider: boolean): void {
  const holder = document.activeElement;
  // After an earlier press the focus may still be on its way back.
  if (!(holder instanceof HTMLElement) || holder === document.body) return;
  const listeners = new AbortController();
  const { signal } = listeners;
  const giveBack = () => {
    listeners.abort();
    const { activeElement } = document;
    if (!(activeElement instanceof HTMLElement) || activeElement.matches(TAKES_LETTERS)) return;
    activeElement.blur(); // the press may have taken the holder away
    holder.focus({ preventScroll: true });
  };
  const handleRelease = () => {
    // A label gives the focus to its control with the click, which is next.
    setTimeout(() => {
      if (isSlider || getSelection()?.isCollapsed) giveBack();
    });
  };
  const handleKey = ({ ctrlKey, metaKey }: KeyboardEvent) => {
    if (!ctrlKey && !metaKey) giveBack(); // else the words are copied
  };
  window.addEventListener("mouseup", handleRelease, { signal });
  window.addEventListener("keydown", handleKey, { signal, capture: true });
}
