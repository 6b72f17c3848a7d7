interface Text {
  focus(): void;
  hasFocus(): boolean;
}

/** Those that are on the page, the newest last. */
const texts: Text[] = [];

/** What has had the keyboard, the last one last. */
let holders: HTMLElement[] = [];

/** Whenever nothing else has the keyboard, it is for this text. Gives back the function that ends that. */
export function keepKeyboardIn(text: Text): () => void {
  texts.push(text);
  return () => void texts.splice(texts.indexOf(text), 1);
}

/**
 * Gives the keyboard back to the text, so that the author writes on. A dialog keeps it from the text, and some
 * pages have none: there the last one that had it gets it.
 */
export function returnKeyboard(): void {
  if (focusText()) return;
  // What is gone, switched off or behind a dialog does not take it.
  holders.findLast((holder) => {
    holder.focus({ preventScroll: true });
    return holder === document.activeElement;
  });
}

/** To be called when something closes: unless anything has the keyboard after that, it is given back. */
export function returnFreeKeyboard(): void {
  queueMicrotask(() => {
    if (document.activeElement === document.body) returnKeyboard();
  });
}

function focusText(): boolean {
  const text = texts.at(-1);
  text?.focus();
  return text?.hasFocus() ?? false;
}

function handleFocusIn({ target }: FocusEvent): void {
  holders = holders.filter((holder) => holder !== target && holder.isConnected);
  if (target instanceof HTMLElement) holders.push(target);
}

/** Whatever vanishes gives it back: a menu, a panel, a notice. So does a button that its own command switches off. */
function handleFocusOut({ target }: FocusEvent): void {
  queueMicrotask(() => {
    if (!(target instanceof Element) || document.activeElement !== document.body) return;
    if (!target.checkVisibility()) returnKeyboard();
    else if (target.matches(":is(header, [role='toolbar']) button:disabled")) focusText();
  });
}

// For as long as the page is there; tests also read this without one.
globalThis.document?.addEventListener("focusin", handleFocusIn);
globalThis.document?.addEventListener("focusout", handleFocusOut);
