import type { Node } from "prosemirror-model";
import type { Selection } from "prosemirror-state";
import { putCaretBefore } from "../../paged/input/putCaretBefore";
import { createDefaultFindOptions, type FindOptions } from "../../ui/find/findAllMatches";
import type { FindResult } from "../../ui/find/findInDocument";
import type { useFindReplace } from "../../ui/find/useFindReplace";
import type { OpenDocument } from "../OpenDocument";
import { findOnPages, type PageMatch, type TextRange } from "./findOnPages";
import { replaceMatches } from "./replaceMatches";
import { scrollToMatch } from "./scrollToMatch";

type FoundMatches = Pick<
  ReturnType<typeof useFindReplace<PageMatch>>,
  "setMatches" | "goToNextMatch" | "goToPreviousMatch" | "getCurrentMatch"
>;

/** Answers the find panel from the text on the pages. Until it closes, the author's selection stays. */
export class TextSearch {
  private query = { text: "", options: createDefaultFindOptions() };
  private searched: { doc: Node; matches: readonly PageMatch[] } | null = null;
  /** Where the next search begins, unless the author has selected something else by then. */
  private resume: { pos: number; selection: Selection } | null = null;
  /** What the author saw before the panel opened, until he looks for something himself. */
  private viewBefore: { left: number; top: number } | null;

  constructor(
    private readonly openDocument: OpenDocument,
    private readonly found: FoundMatches,
    private readonly onResult: (result: FindResult<PageMatch> | null) => void,
  ) {
    const { scrollLeft = 0, scrollTop = 0 } = this.scroller ?? {};
    this.viewBefore = { left: scrollLeft, top: scrollTop };
  }

  find = (text: string, options: FindOptions): FindResult<PageMatch> | null => {
    this.viewBefore = null;
    return this.showFound(text, options);
  };

  /** Shows what is found without a step of the author towards it. */
  showFound = (text: string, options: FindOptions): FindResult<PageMatch> | null => {
    this.query = { text, options };
    this.searched = this.search();
    const { matches = [] } = this.searched ?? {};
    this.found.setMatches(matches, this.findFirstFrom(this.getStart()));
    return this.showCurrent();
  };

  /** What was looked for last. */
  getText = () => this.query.text;

  findNext = () => this.step(1);

  findPrevious = () => this.step(-1);

  /** What is replaced is what the author sees marked: after a change of the text that is shown first. */
  replace = (replacement: string): boolean => {
    const match = this.found.getCurrentMatch();
    if (!match || !this.searched) return false;
    if (this.isOutdated()) {
      this.find(this.query.text, this.query.options);
      return false;
    }
    if (!this.replaceAt([match], replacement)) return false;
    this.openDocument.handleDocumentChange(this.openDocument.getNewestDocument());
    return true;
  };

  /** Says how many matches there were. As after typing, the host hears of the new text a moment later. */
  replaceAll = (text: string, replacement: string, options: FindOptions): number => {
    this.query = { text, options };
    const { matches = [] } = this.search() ?? {};
    if (!this.replaceAt(matches, replacement)) return 0;
    this.searched = null;
    this.found.setMatches([]);
    this.onResult(null);
    return matches.length;
  };

  /** Where the current match stands, as long as the text is the one that was searched. */
  locateCurrent = (): readonly TextRange[] => {
    return (!this.isOutdated() && this.found.getCurrentMatch()) || [];
  };

  /** Leaves the author where he has gone: at the current match, or where he was. */
  end = (): void => {
    const view = this.openDocument.getBodyView();
    const pos = this.locateCurrent()[0]?.from;
    if (!view || pos === undefined || !this.resume?.selection.eq(view.state.selection)) return;
    if (this.viewBefore) this.scroller?.scrollTo({ ...this.viewBefore, behavior: "instant" });
    else putCaretBefore(view, pos);
  };

  private get scroller() {
    return this.openDocument.contentElement?.parentElement;
  }

  private search() {
    const doc = this.openDocument.getBodyView()?.state.doc;
    const { text, options } = this.query;
    if (!doc || !text.trim()) return null;
    return { doc, matches: findOnPages(doc, text, options) };
  }

  private step(by: 1 | -1): PageMatch | null {
    if (!this.found.getCurrentMatch()) return null;
    this.viewBefore = null;
    const isOutdated = this.isOutdated();
    if (isOutdated) this.find(this.query.text, this.query.options);
    if (by < 0) this.found.goToPreviousMatch();
    else if (!isOutdated) this.found.goToNextMatch();
    this.showCurrent();
    return this.found.getCurrentMatch();
  }

  private isOutdated = () => this.searched?.doc !== this.openDocument.getBodyView()?.state.doc;

  /** At the caret, or where the last search or replacement has led. */
  private getStart(): number {
    const selection = this.openDocument.getBodyView()?.state.selection;
    if (!selection) return 0;
    return this.resume?.selection.eq(selection) ? this.resume.pos : selection.from;
  }

  private continueAt(pos: number): void {
    const selection = this.openDocument.getBodyView()?.state.selection;
    this.resume = selection ? { pos, selection } : null;
  }

  /** The index of the first match at `pos` or behind it; of the first one at all when there is none. */
  private findFirstFrom(pos: number): number {
    const { matches = [] } = this.searched ?? {};
    let first = 0;
    let end = matches.length;
    while (first < end) {
      const middle = (first + end) >> 1;
      if ((matches[middle]?.[0]?.from ?? 0) < pos) first = middle + 1;
      else end = middle;
    }
    return first < matches.length ? first : 0;
  }

  private showCurrent(): FindResult<PageMatch> | null {
    const { matches } = this.searched ?? {};
    const match = this.found.getCurrentMatch();
    const pos = this.locateCurrent()[0]?.from;
    if (pos !== undefined) {
      this.continueAt(pos);
      scrollToMatch(this.openDocument, pos);
    }
    const result = matches
      ? { matches, totalCount: matches.length, currentIndex: match ? matches.indexOf(match) : 0 }
      : null;
    this.onResult(result);
    return result;
  }

  private replaceAt(matches: readonly PageMatch[], replacement: string): boolean {
    const view = this.openDocument.getBodyView();
    const end = matches.at(-1)?.at(-1)?.to;
    if (!view || end === undefined || this.openDocument.props.readOnly) return false;
    const tr = replaceMatches(view.state, matches, replacement);
    view.dispatch(tr);
    this.continueAt(tr.mapping.map(end));
    return true;
  }
}
