/**
 * As soon as something outside the page takes the focus, the browser forgets which element of the
 * page had it. This one remembers, so that an author writes on where the caret was.
 */
export class PageFocus {
  private left: EventTarget | null = null;

  constructor(private readonly page: HTMLIFrameElement) {}

  watch(): void {
    const { contentWindow } = this.page;
    contentWindow?.addEventListener("focusout", ({ target }) => {
      this.left = target;
    });
    contentWindow?.addEventListener("focusin", () => {
      this.left = null;
    });
    contentWindow?.addEventListener("focus", returnToDialog, { capture: true });
  }

  giveBack(): void {
    const element = this.left as HTMLElement | null;
    this.page.focus();
    element?.focus({ preventScroll: true });
  }
}

/**
 * The page takes the focus for what it has just loaded, also while a dialog waits for an answer: the name of
 * a file would end up in the book.
 */
function returnToDialog(): void {
  const dialog = [...document.querySelectorAll("dialog")].at(-1);
  // At once would be too early: the page has it only after this event.
  setTimeout(() => dialog?.querySelector<HTMLElement>("input, .next")?.focus());
}
