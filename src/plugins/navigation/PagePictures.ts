import {
  type PageRenderState,
  type PagesContainer,
  setPinnedPages,
} from "../../layout/paint/renderPages";
import { Listeners } from "../../model/Listeners";
import { copyPage } from "./copyPage";

/** Milliseconds without any change of the pages after which the pictures are renewed. */
const REFRESH_DELAY_MS = 300;

/** Each consists of hundreds of elements. The oldest one goes first. */
const MAX_PICTURES = 100;

/** Painting one takes several milliseconds, and the author may want to scroll on. */
const PAGES_AT_ONCE = 2;

interface Size {
  width: number;
  height: number;
}

/** Small pictures of the painted pages. One that is emptied keeps its last picture. */
export class PagePictures {
  /** By page number. */
  private readonly pictures = new Map<number, HTMLElement>();
  private changes: MutationRecord[] = [];
  private readonly observer = new MutationObserver((changes) => this.noteChanges(changes));
  private readonly listeners = new Listeners();
  private timer = 0;
  private pinTimer = 0;
  private pinned: readonly number[] = [];
  /** What knew of the pinned pages: a whole new painting does not. */
  private pinnedIn: PageRenderState | undefined;

  constructor(readonly container: PagesContainer) {}

  /** Gives back the function that ends it. */
  watch = (): (() => void) => {
    this.observer.observe(this.container, { childList: true, characterData: true, subtree: true });
    return () => {
      this.observer.disconnect();
      clearTimeout(this.timer);
      this.pin([]);
    };
  };

  /** Tells when the pages have changed and come to rest. */
  subscribe = this.listeners.add;

  /** The same one until the page looks different. Null for a page that was never painted. */
  getPicture(pageNumber: number): HTMLElement | null {
    const known = this.pictures.get(pageNumber);
    if (known) return known;
    const page = this.getPage(pageNumber);
    const picture = page ? copyPage(page) : null;
    if (picture) this.pictures.set(pageNumber, picture);
    const [oldest = 0] = this.pictures.keys();
    if (this.pictures.size > MAX_PICTURES) this.pictures.delete(oldest);
    return picture;
  }

  /** How large a page is when it is to fit into a box, painted or not. */
  fitPage(pageNumber: number, box: Size): Size & { scale: number } {
    const { style } = this.getPage(pageNumber) ?? {};
    const width = Number.parseFloat(style?.width ?? "") || box.width;
    const height = Number.parseFloat(style?.height ?? "") || box.height;
    const scale = Math.min(box.width / width, box.height / height);
    return { width: width * scale, height: height * scale, scale };
  }

  /** Keeps these pages painted, so that there are pictures of them, until others are named. */
  pin = (pageNumbers: readonly number[]): void => {
    clearTimeout(this.pinTimer);
    const kept = pageNumbers.filter((pageNumber) => this.pinned.includes(pageNumber));
    const others = pageNumbers.filter((pageNumber) => !this.pinned.includes(pageNumber));
    if (others.length === 0 && kept.length === this.pinned.length) return;
    this.pinned = [...kept, ...others.slice(0, PAGES_AT_ONCE)];
    this.paintPinned();
    this.forgetPictures(this.observer.takeRecords());
    this.listeners.tell();
    this.pinTimer = window.setTimeout(this.pin, 0, pageNumbers);
  };

  private getPage(pageNumber: number): HTMLElement | null {
    const page = this.container.children[pageNumber - 1];
    return page instanceof HTMLElement ? page : null;
  }

  private paintPinned(): void {
    this.pinnedIn = this.container.__pageRenderState;
    setPinnedPages(
      this.container,
      this.pinned.map((pageNumber) => pageNumber - 1),
    );
  }

  // Runs on every key press.
  private noteChanges(changes: MutationRecord[]): void {
    this.changes.push(...changes);
    clearTimeout(this.timer);
    this.timer = window.setTimeout(this.refresh, REFRESH_DELAY_MS);
  }

  private refresh = () => {
    this.forgetPictures(this.changes);
    this.changes = [];
    if (this.container.__pageRenderState !== this.pinnedIn) this.paintPinned();
    this.listeners.tell();
  };

  private forgetPictures(changes: readonly MutationRecord[]): void {
    for (const { target } of changes) {
      const element = target instanceof Element ? target : target.parentElement;
      const page = element?.closest("[data-page-number]");
      const number = Number(page?.getAttribute("data-page-number"));
      if (page?.hasChildNodes()) this.pictures.delete(number);
    }
  }
}
