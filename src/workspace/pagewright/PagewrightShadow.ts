import type { Node } from "prosemirror-model";
import { pause } from "../../model/pause";
import { calibratePagewright } from "./calibratePagewright";
import { createShadowSidecarRequest } from "./createShadowSidecarRequest";
import { extractPagewrightDocumentFromDoc, readParagraphsAhead } from "./extractPagewrightDocument";
import { pageAtRest } from "./pageAtRest";
import {
  applyRenderedPagewrightPageChrome,
  createRenderedPagewrightConfig,
  stripRenderedPageChromeFromPagewrightConfig,
} from "./pageChrome";
import {
  createDefaultPagewrightConfig,
  type PagewrightConfig,
  type PagewrightExtractedDocument,
} from "./pagewrightRecords";
import { collectRenderedPagewrightBlockHeights } from "./renderedBlockHeights";
import { isPagewrightAddonMissing, runPagewrightAddon } from "./runPagewrightAddon";
import {
  loadStoredPagewrightCalibration,
  saveStoredPagewrightCalibration,
} from "./storedCalibration";

/** The text in the editor, and the element that shows it to the browser. */
interface EditedText {
  doc: Node;
  root: HTMLElement | null;
}

/** What the check asks of the editor, and tells the screen around it. */
interface PagewrightShadowScreen {
  /** Null while the editor is not ready. */
  getText(): EditedText | null;
  /** The editor's own count, null while it has none. */
  getPageCount(): number | null;
  /** Called with that count whenever it was read for a comparison. */
  onPageCount(pageCount: number): void;
  /** The count to which both came; null as soon as that is no longer certain. */
  onVerified(pageCount: number | null): void;
}

const PAGEWRIGHT_SHADOW_DEBOUNCE_MS = 1200;
/** An engine that takes longer for an answer would get in the author's way. */
const PAGEWRIGHT_SHADOW_BRIDGE_CUTOFF_MS = 150;
const PAGEWRIGHT_IDLE_EDIT_SYNC_MS = 2000;
const PAGEWRIGHT_FULL_RESYNC_MS = 3500;
const PAGEWRIGHT_AUTO_CALIBRATION_DELAY_MS = 2500;
const PAGEWRIGHT_AUTO_CALIBRATION_IDLE_GRACE_MS = 2000;
const CALIBRATION_RETRY_MS = 500;
const PRELOAD_DELAY_MS = 3000;
const PRELOAD_LOOK_MS = 1000;
const PRELOAD_LOOKS = 9;
const PRELOAD_LATEST_MS = 3000;
const PRELOAD_WITHOUT_IDLE_MS = 1000;

type ShadowSource = "preload" | "autoIdle" | "resync";

/** Each has one timer: starting it anew ends the one before. */
type Task =
  "preload" | "idleEditSync" | "rerun" | "fullResync" | "autoCalibration" | "calibrationRetry";

/**
 * Keeps a copy of one open book in the Pagewright engine and compares the page counts. The author sees
 * nothing of it but that a count is verified, so its failures are silent.
 */
export class PagewrightShadow {
  private config: PagewrightConfig;
  /** What the engine holds; null when that is not known, and then edits are not followed. */
  private baseline: PagewrightExtractedDocument | null = null;
  private isRunning = false;
  private isQueued = false;
  private isDisabled = false;
  private isStopped = false;
  private lastEditAt = Number.NEGATIVE_INFINITY;
  private readonly timers = new Map<Task, ReturnType<typeof setTimeout>>();

  constructor(
    private readonly bookId: string,
    private readonly screen: PagewrightShadowScreen,
  ) {
    const stored = loadStoredPagewrightCalibration(bookId);
    this.config = stripRenderedPageChromeFromPagewrightConfig(
      stored?.config ?? createDefaultPagewrightConfig(),
    );
    this.schedule("preload", PRELOAD_DELAY_MS, () => this.preload(PRELOAD_LOOKS));
  }

  /** Called on every key press. */
  noteEdit(): void {
    this.lastEditAt = performance.now();
    this.screen.onVerified(null);
    this.schedulePagewrightIdleEditSync();
  }

  /** An answer that is still on its way is dropped. */
  stop(): void {
    this.isStopped = true;
    for (const timer of this.timers.values()) clearTimeout(timer);
  }

  private preload(looks: number): void {
    const text = this.screen.getText();
    if (!text) {
      if (looks > 1) this.schedule("preload", PRELOAD_LOOK_MS, () => this.preload(looks - 1));
      return;
    }
    const run = async () => {
      // To hear that, the shell need not get a whole book.
      if (await isPagewrightAddonMissing()) return;
      await readParagraphsAhead(text.doc);
      await this.runPagewrightShadow("preload");
    };
    if ("requestIdleCallback" in globalThis) {
      requestIdleCallback(run, { timeout: PRELOAD_LATEST_MS });
    } else {
      this.schedule("preload", PRELOAD_WITHOUT_IDLE_MS, run);
    }
  }

  private schedulePagewrightIdleEditSync(): void {
    if (this.isDisabled || !this.baseline) return;
    this.schedule("idleEditSync", PAGEWRIGHT_IDLE_EDIT_SYNC_MS, () =>
      this.runPagewrightShadow("autoIdle"),
    );
  }

  private scheduleFullResync(): void {
    this.schedule("fullResync", PAGEWRIGHT_FULL_RESYNC_MS, () =>
      this.runPagewrightShadow("resync", { forceFullSync: true }),
    );
  }

  private scheduleCalibration(): void {
    this.schedule("autoCalibration", PAGEWRIGHT_AUTO_CALIBRATION_DELAY_MS, () =>
      this.isAuthorWriting() ? this.scheduleCalibration() : this.handleCalibratePagewright(),
    );
  }

  private isAuthorWriting(): boolean {
    return performance.now() - this.lastEditAt < PAGEWRIGHT_AUTO_CALIBRATION_IDLE_GRACE_MS;
  }

  /** Brings the engine's copy up to date and compares the page counts. */
  private async runPagewrightShadow(
    source: ShadowSource,
    { forceFullSync = false } = {},
  ): Promise<void> {
    if (this.isStopped || this.isDisabled) return;
    if (this.isRunning) {
      this.isQueued = true;
      return;
    }
    const text = this.screen.getText();
    if (!text) return;
    const current = extractText(text);
    const shadow = createShadowSidecarRequest({
      baseline: this.baseline,
      current,
      config: applyRenderedPagewrightPageChrome(this.config, text.root),
      forceFullSync,
    });
    if (shadow.kind === "resyncNeeded") {
      this.screen.onVerified(null);
      this.scheduleFullResync();
      return;
    }

    this.isRunning = true;
    this.isQueued = false;
    const sentAt = performance.now();
    const answer = await runPagewrightAddon(shadow.request).catch(() => null);
    this.isRunning = false;
    if (this.isStopped) return;
    if (answer) {
      this.baseline = current;
      this.isDisabled = performance.now() - sentAt > PAGEWRIGHT_SHADOW_BRIDGE_CUTOFF_MS;
      this.compare(answer.pageCount, shadow.kind === "fullSync", source);
    } else {
      this.baseline = null;
      this.screen.onVerified(null);
    }
    if (this.isQueued && !this.isDisabled) {
      this.schedule("rerun", PAGEWRIGHT_SHADOW_DEBOUNCE_MS, () => this.runPagewrightShadow(source));
    }
    this.isQueued = false;
  }

  private compare(enginePages: number, isFullSync: boolean, source: ShadowSource): void {
    const editorPages = this.screen.getPageCount();
    if (editorPages !== null) this.screen.onPageCount(editorPages);
    const agrees = editorPages === enginePages;
    this.screen.onVerified(agrees && !this.isDisabled ? enginePages : null);
    if (agrees || editorPages === null) return;
    if (isFullSync) this.scheduleCalibration();
    else if (source !== "resync") this.scheduleFullResync();
  }

  /** Scales the engine's text until it fills as many pages as the editor's, and keeps the scales. */
  private async handleCalibratePagewright(): Promise<void> {
    this.isDisabled = false;
    this.isQueued = false;
    this.cancel("rerun", "idleEditSync", "fullResync", "calibrationRetry", "autoCalibration");
    if (this.isRunning) {
      this.schedule("calibrationRetry", CALIBRATION_RETRY_MS, () =>
        this.handleCalibratePagewright(),
      );
      return;
    }
    const text = this.screen.getText();
    const editorPages = this.screen.getPageCount();
    if (!text || editorPages === null) return;
    this.screen.onPageCount(editorPages);
    this.screen.onVerified(null);

    const startedAt = performance.now();
    const document = extractText(text);
    this.isRunning = true;
    const result = await calibratePagewright({
      document,
      config: createRenderedPagewrightConfig(text.root),
      pageCount: editorPages,
      quietMoment: this.quietMoment,
    }).catch(() => null);
    this.isRunning = false;
    if (this.isStopped || !result) return;
    const { calibration, isExact } = result;
    this.baseline = document;
    this.config = stripRenderedPageChromeFromPagewrightConfig(calibration.config);
    saveStoredPagewrightCalibration(this.bookId, { ...calibration, config: this.config });
    const isStillSame = this.lastEditAt < startedAt;
    this.screen.onVerified(isExact && isStillSame ? editorPages : null);
  }

  /** Each layout keeps page and shell busy for longer than a frame, and there are hundreds of them. */
  private quietMoment = async (): Promise<void> => {
    while (this.isAuthorWriting()) await pause(CALIBRATION_RETRY_MS);
    await pageAtRest();
    if (this.isStopped) throw new Error(`Book ${this.bookId} was closed`);
  };

  private schedule(task: Task, delayMs: number, run: () => void): void {
    this.cancel(task);
    if (!this.isStopped) this.timers.set(task, setTimeout(run, delayMs));
  }

  private cancel(...tasks: readonly Task[]): void {
    for (const task of tasks) clearTimeout(this.timers.get(task));
  }
}

const extractText = ({ doc, root }: EditedText): PagewrightExtractedDocument =>
  extractPagewrightDocumentFromDoc(doc, collectRenderedPagewrightBlockHeights(root));
