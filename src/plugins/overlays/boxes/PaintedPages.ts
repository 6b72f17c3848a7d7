import { type PaintedText, PaintedTextReader } from "./PaintedTextReader";

/**
 * Draws on the painted text: first it measures, and the function that it gives back then writes to the
 * page. Of several drawings none begins to write before all have measured.
 */
export type Draw = (text: PaintedText) => () => void;

/** The same for the `lines` that a letter has changed: what is drawn on all others stays as it is. */
export type DrawLines = (text: PaintedText, lines: ReadonlySet<Element>) => () => void;

/**
 * Draws at once and whenever the pages look different. Without `drawLines` every letter draws all
 * anew. Gives back the function that ends it.
 */
export function drawOnPages(
  pagesContainer: HTMLElement,
  draw: Draw,
  drawLines?: DrawLines,
): () => void {
  let pages = watched.get(pagesContainer);
  if (!pages) {
    pages = new PaintedPages(pagesContainer);
    watched.set(pagesContainer, pages);
  }
  return pages.add({ draw, drawLines });
}

/** To be called when a drawing has other things to show. */
export const redrawSoon = (pagesContainer: HTMLElement): void =>
  watched.get(pagesContainer)?.drawSoon();

/** To be called after every painting: text that has only moved does not tell of it. */
export const redrawUnsettled = (pagesContainer: HTMLElement): void =>
  watched.get(pagesContainer)?.drawUnsettled();

interface Drawing {
  draw: Draw;
  drawLines?: DrawLines;
}

const watched = new WeakMap<Element, PaintedPages>();

/** Reads the pages once for all that is drawn on them. */
class PaintedPages {
  private readonly drawings = new Set<Drawing>();
  private readonly reader: PaintedTextReader;
  private readonly observer = new MutationObserver((changes) => this.handlePainting(changes));
  private readonly sizes = new ResizeObserver(() => this.measureAnew());
  private listeners = new AbortController();
  private isDrawingSoon = false;
  /**
   * Whether all was drawn on the text that the editor holds. Anything but a painted letter can come
   * between a change and its painting, and then finds marks and text at different positions.
   */
  private isSettled = false;
  private frame = 0;

  constructor(private readonly container: HTMLElement) {
    this.reader = new PaintedTextReader(container);
  }

  add(drawing: Drawing): () => void {
    if (this.drawings.size === 0) this.watch();
    this.drawings.add(drawing);
    this.drawSoon();
    return () => {
      this.drawings.delete(drawing);
      if (this.drawings.size === 0) this.unwatch();
    };
  }

  /** Once this task is over: in the same frame, and together with all others that are due. */
  drawSoon(): void {
    if (this.isDrawingSoon) return;
    this.isDrawingSoon = true;
    queueMicrotask(() => {
      if (this.isDrawingSoon) this.drawAll();
    });
  }

  drawUnsettled(): void {
    if (!this.isSettled) this.drawSoon();
  }

  private watch(): void {
    const { container } = this;
    this.reader.forgetAll();
    this.observer.observe(container, {
      subtree: true,
      childList: true,
      characterData: true,
      attributeFilter: ["style"],
      attributeOldValue: true,
    });
    this.sizes.observe(container);
    this.listeners = new AbortController();
    const { signal } = this.listeners;
    // Scrolling does not bubble, and any element around the pages may scroll.
    addEventListener("scroll", this.handleScroll, { signal, capture: true, passive: true });
    addEventListener("resize", this.measureAnew, { signal });
    // The zoom of the page column takes a moment, and brings more pages into view.
    const column = container.parentElement;
    const handleZoomed = ({ target }: Event) => target === column && this.measureAnew();
    column?.addEventListener("transitionend", handleZoomed, { signal });
    document.fonts.addEventListener("loadingdone", this.measureAnew, { signal });
  }

  private unwatch(): void {
    watched.delete(this.container);
    this.observer.disconnect();
    this.sizes.disconnect();
    this.listeners.abort();
    cancelAnimationFrame(this.frame);
    this.frame = 0;
  }

  private handleScroll = () => {
    if (this.reader.hasScrolled()) this.drawInFrame();
  };

  private measureAnew = () => {
    this.reader.forgetAll();
    this.drawInFrame();
  };

  private drawInFrame(): void {
    if (this.frame !== 0) return;
    this.frame = requestAnimationFrame(() => {
      this.frame = 0;
      this.drawAll();
    });
  }

  /** After a letter, and when the author scrolls to pages that were empty until then. */
  private handlePainting(changes: readonly MutationRecord[]): void {
    const lines = this.reader.forgetChanged(changes);
    if (lines && this.isSettled && !this.isDrawingSoon) {
      this.drawLines(lines);
    } else {
      this.drawAll();
      this.isSettled = lines !== null;
    }
  }

  private drawAll(): void {
    this.isDrawingSoon = false;
    this.isSettled = false;
    this.reader.forgetChanged(this.observer.takeRecords());
    const text = this.reader.readText();
    write([...this.drawings].map(({ draw }) => draw(text)));
  }

  private drawLines(lines: ReadonlySet<Element>): void {
    const changed = this.reader.readLines(lines);
    let text: PaintedText | undefined;
    write(
      Array.from(this.drawings, ({ draw, drawLines }) => {
        if (drawLines) return drawLines(changed, lines);
        text ??= this.reader.readText();
        return draw(text);
      }),
    );
  }
}

function write(writes: readonly (() => void)[]): void {
  for (const writeOne of writes) writeOne();
}
