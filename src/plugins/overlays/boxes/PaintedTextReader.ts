import { createRuler, getPageScale } from "../../../editor/paged/geometry/coordinates";
import { findPagesNear } from "../../../layout/paint/PageObserver";
import type { PagesContainer } from "../../../layout/paint/renderPages";
import type { TextRange } from "../text/textChange";
import { PaintedLine, type PaintedRun, type Ruler } from "./PaintedLine";

/** Painted text, from its first to its last position. */
export interface PaintedText extends TextRange {
  runs: readonly PaintedRun[];
  measure: Ruler;
}

/** How far above and below the window text is read, in pixels at a zoom of 1. */
const MARGIN_PX = 500;
/** After so much scrolling it is read anew: there is still something left of the margin by then. */
const SCROLLED_PX = 250;

const LINE = ".layout-line";
/** What a page consists of: a paragraph, a table, or the area of the notes. */
const BLOCK = ".layout-page-content > *";

/** Reads the text near the window, and after a letter only the lines that it has changed. */
export class PaintedTextReader {
  private lines = new WeakMap<Element, PaintedLine>();
  private pages: readonly Element[] | null = null;
  /** Where the pages container stood in the window when the pages near it were looked for. */
  private top = 0;

  constructor(private readonly container: PagesContainer) {}

  forgetAll(): void {
    this.lines = new WeakMap();
    this.pages = null;
  }

  /** Gives back the lines that were painted anew, or null when others may have moved as well. */
  forgetChanged(changes: readonly MutationRecord[]): ReadonlySet<Element> | null {
    const changed = new Set<Element>();
    let isMoved = false;
    for (const element of findChanged(changes)) {
      const line = element.closest(LINE);
      if (line && line !== element) {
        this.lines.delete(line);
        changed.add(line);
        continue;
      }
      isMoved = true;
      const block = element.closest(BLOCK);
      if (block) for (const moved of block.querySelectorAll(LINE)) this.lines.delete(moved);
      else this.forgetAll();
    }
    return isMoved ? null : changed;
  }

  hasScrolled(): boolean {
    const { container } = this;
    const distance = Math.abs(container.getBoundingClientRect().top - this.top);
    return distance > SCROLLED_PX * getPageScale(container);
  }

  readText(): PaintedText {
    if (!this.pages || this.hasScrolled()) this.pages = this.findPages();
    return this.readLines(
      this.pages.flatMap((page) => [...page.getElementsByClassName("layout-line")]),
    );
  }

  readLines(elements: Iterable<Element>): PaintedText {
    const runs: PaintedRun[] = [];
    let from = Number.MAX_SAFE_INTEGER;
    let to = 0;
    for (const element of elements) {
      for (const run of this.getLine(element).runs) {
        runs.push(run);
        from = Math.min(from, run.from);
        to = Math.max(to, run.to);
      }
    }
    // Mostly all is measured already.
    let ruler: Ruler | undefined;
    const measure: Ruler = (box) => {
      ruler ??= createRuler(this.container);
      return ruler(box);
    };
    return { runs, from, to, measure };
  }

  private getLine(element: Element): PaintedLine {
    const known = this.lines.get(element);
    known?.follow();
    const line = known ?? new PaintedLine(element);
    if (!known) this.lines.set(element, line);
    return line;
  }

  private findPages(): readonly Element[] {
    const { container } = this;
    this.top = container.getBoundingClientRect().top;
    const pages =
      container.__pageRenderState?.pageStates ??
      Array.from(container.children, (element) => ({ element }));
    const { first, end } = findPagesNear(pages, MARGIN_PX * getPageScale(container));
    return pages.slice(first, end).map(({ element }) => element);
  }
}

/** A paragraph that is painted anew is given its place again, which mostly is the same as before. */
function findChanged(changes: readonly MutationRecord[]): Set<Element> {
  const changed = new Set<Element>();
  const stylesBefore = new Map<Element, string | null>();
  for (const { type, target, oldValue } of changes) {
    const element = target instanceof Element ? target : target.parentElement;
    if (!element) continue;
    if (type !== "attributes") changed.add(element);
    else if (!stylesBefore.has(element)) stylesBefore.set(element, oldValue);
  }
  for (const [element, style] of stylesBefore) {
    if (element.getAttribute("style") !== style) changed.add(element);
  }
  return changed;
}
