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
  }

  giveBack(): void {
    const element = this.left as HTMLElement | null;
    this.page.focus();
    element?.focus({ preventScroll: true });
  }
}
