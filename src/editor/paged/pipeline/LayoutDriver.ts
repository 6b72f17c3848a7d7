import type { EditorState, Transaction } from "prosemirror-state";
import { isFontInUse } from "../../../layout/measure/textMetrics";
import type { DocumentLayout } from "../../../layout/paginate/documentLayout";
import { pauseIfDue } from "../../../model/pauseIfDue";
import { isArrival } from "../../schema/base/arrivingText";
import { createRenderedDomContext, type RenderedDomContext } from "../geometry/RenderedDomContext";
import { followCaret } from "./caretPlace";
import { createPagedEditorHandle } from "./createPagedEditorHandle";
import type { PagedEditorProps } from "./PagedEditorProps";
import type { PagedView } from "./PagedView";
import { revealSelection } from "./revealSelection";
import { updateSelectionOverlay } from "./updateSelectionOverlay";

/** Milliseconds after the last change: long enough to swallow a burst of typing. */
const REPORT_DELAY_MS = 150;
const REPORT_DELAY_AFTER_PASTE_MS = 350;
const SLOW_REPORT_MS = 20;
/** A step of that. */
const PREPARING_MS = 20;

/** Lets the pages follow the text and the props, and tells the host what was written. */
export class LayoutDriver {
  readonly handle = createPagedEditorHandle(this);
  private inputs: readonly unknown[] = [];
  private scheduledState: EditorState | null = null;
  private frame = 0;
  private reportTimer = 0;
  /** A new one after every painting: it tells the overlays to draw themselves again. */
  private domContext: RenderedDomContext | null = null;
  private reportedLayout: DocumentLayout | null = null;
  /** Whether the pages are to scroll to what was written, once it is painted. */
  private isRevealing = false;
  /** Whether the pages behind the first ones are being laid out. */
  private isGoingOn = false;
  /** Whether they can't be yet, since their text has not been read. */
  private isWaiting = false;

  constructor(readonly paged: PagedView) {}

  /** Gives back the function that ends it; a change that was not reported by then never is. */
  start = () => {
    this.inputs = readInputs(this.paged.props);
    this.paged.props.onReady?.(this.handle);
    document.fonts.addEventListener("loadingdone", this.handleFontsLoaded);
    this.relayout();
    const firstFocus = requestAnimationFrame(() => {
      if (!this.paged.props.readOnly) this.paged.focusEditing();
    });
    return () => {
      document.fonts.removeEventListener("loadingdone", this.handleFontsLoaded);
      clearTimeout(this.reportTimer);
      cancelAnimationFrame(firstFocus);
      cancelAnimationFrame(this.frame);
      this.scheduledState = null;
    };
  };

  /** To be called after every rendering: lays out again when the pages depend on what is new. */
  followProps = () => {
    const inputs = readInputs(this.paged.props);
    if (inputs.every((input, index) => input === this.inputs[index])) return;
    this.inputs = inputs;
    // When the rest of a text has arrived, its first pages stay as they are.
    const hasArrived = this.isWaiting && !this.paged.props.document?.isBeginning;
    if (hasArrived) void this.layOutRest();
    else this.relayout();
    this.paged.props.onReady?.(this.handle);
  };

  /** The pages behind the first ones follow in steps between which the author can write. */
  private async layOutRest(): Promise<void> {
    const { paged } = this;
    if (this.isGoingOn) return;
    this.isGoingOn = true;
    while (paged.state && !paged.pipeline.isWhole && !paged.props.document?.isBeginning) {
      await pauseIfDue();
      if (!paged.state) break;
      try {
        paged.pipeline.goOn(paged.state.doc, this.setup, paged.pagesContainer);
      } catch {
        // The last layout meets it once more, and reports it.
      }
      if (paged.pipeline.isWhole) this.relayout();
    }
    this.isGoingOn = false;
    this.isWaiting = paged.props.document?.isBeginning === true;
  }

  private get setup() {
    const { props, pageGap } = this.paged;
    return { ...props, pageGap };
  }

  /** Lays out and paints the text at once. */
  relayout = () => {
    const { state } = this.paged;
    if (!state) return;
    this.runLayoutPipeline(state);
    void this.layOutRest();
  };

  /** In the next frame; of several states that come before it, only the last is shown. */
  scheduleLayout(state: EditorState): void {
    if (!this.scheduledState) {
      this.frame = requestAnimationFrame(() => {
        const newest = this.scheduledState;
        this.scheduledState = null;
        if (newest) this.runLayoutPipeline(newest);
      });
    }
    this.scheduledState = state;
  }

  private runLayoutPipeline(state: EditorState): void {
    const { syncCoordinator, pipeline, props, pagesContainer } = this.paged;
    const seq = syncCoordinator.getStateSeq();
    syncCoordinator.onLayoutStart();
    try {
      const isPainted = pipeline.run(state.doc, this.setup, pagesContainer, (pageCount) => {
        if (pipeline.isWhole) props.onLayoutChange?.(pageCount);
      });
      if (isPainted && pagesContainer) this.domContext = createRenderedDomContext(pagesContainer);
      if (this.domContext && pipeline.isWhole) props.onRenderedDomContextReady?.(this.domContext);
    } catch (error) {
      // The pages stay as they were, and the author can go on writing.
      console.error("[PagedEditor] Layout pipeline error:", error);
    }
    syncCoordinator.onLayoutComplete(seq);
    if (this.isRevealing) revealSelection(this.paged);
    this.isRevealing = false;
    this.refreshSelection();
    const layout = this.getLayout();
    if (layout !== this.reportedLayout) props.onReady?.(this.handle);
    this.reportedLayout = layout;
  }

  /** Null until all pages are there: the first ones would be taken for the whole book. */
  getLayout = (): DocumentLayout | null => {
    const { isWhole, layout } = this.paged.pipeline;
    return isWhole ? layout : null;
  };

  /** Draws the caret or the selected text where it stands now; a layout still to come does it later. */
  refreshSelection = () => {
    const { state, syncCoordinator } = this.paged;
    if (state && syncCoordinator.isSafeToRender()) updateSelectionOverlay(this.paged, state);
  };

  handleTransaction = (transaction: Transaction, newState: EditorState) => {
    const { paged } = this;
    followCaret(paged, newState.selection.head);
    if (isArrival(transaction)) return; // with it comes a new document
    if (transaction.docChanged) {
      if (transaction.scrolledIntoView && !isOnlyLook(transaction)) this.isRevealing = true;
      paged.syncCoordinator.incrementStateSeq();
      const from = paged.previousCaretPos;
      const to = newState.selection.from;
      paged.prepareOverlays({
        editSeq: paged.getOverlays().editSeq + 1,
        insertedRange: newState.selection.empty && to >= from ? { from, to } : null,
        // They would stand where the letters were before.
        caretPosition: null,
        selectionRects: [],
      });
      this.scheduleLayout(newState);
      this.scheduleReport(transaction.getMeta("uiEvent") === "paste");
    }
    paged.syncCoordinator.requestRender();
    if (transaction.docChanged) return;
    if (transaction.scrolledIntoView) {
      revealSelection(paged);
      this.isRevealing = !paged.pipeline.isWhole; // its page may be still to come
    }
    // A set selection is drawn when the editing view reports it, which is next.
    if (!transaction.selectionSet) updateSelectionOverlay(paged, newState);
  };

  private scheduleReport(isPaste: boolean): void {
    clearTimeout(this.reportTimer);
    const delay = isPaste ? REPORT_DELAY_AFTER_PASTE_MS : REPORT_DELAY_MS;
    this.reportTimer = window.setTimeout(() => this.prepareReport(), delay);
  }

  /** After a change of the whole book the author can write on between the steps. */
  private prepareReport(steps = this.paged.editing?.prepareDocument()): void {
    const end = performance.now() + PREPARING_MS;
    while (steps && !steps.next().done) {
      if (performance.now() < end) continue;
      this.reportTimer = window.setTimeout(() => this.prepareReport(steps));
      return;
    }
    this.reportDocument();
  }

  private reportDocument(): void {
    const start = performance.now();
    const edited = this.paged.editing?.getDocument();
    const ms = performance.now() - start;
    if (ms > SLOW_REPORT_MS) {
      console.warn(
        `[PagedEditor] getDocument() took ${ms.toFixed(1)} ms — fromProseDoc serialisation may be the typing bottleneck`,
      );
    }
    if (edited) this.paged.props.onDocumentChange?.(edited);
  }

  /**
   * The letters of a font that has just arrived are wider or narrower than those measured so far. Those
   * of the program itself arrive too, when a panel needs them.
   */
  private handleFontsLoaded = ({ fontfaces }: FontFaceSetLoadEvent) => {
    const isOfText = fontfaces.some(({ family }) => isFontInUse(family.replaceAll('"', "")));
    if (!isOfText) return;
    this.paged.pipeline.forgetMeasures();
    this.relayout();
  };
}

/** Who gives the words another look goes on reading where he is. */
const isOnlyLook = ({ before, doc, selectionSet }: Transaction) =>
  !selectionSet && before.content.size === doc.content.size;

const readInputs = (props: PagedEditorProps): readonly unknown[] => [
  props.document,
  props.sectionProperties,
  props.headerContent,
  props.footerContent,
  props.pageGap,
  props.zoom,
  props.onRenderedDomContextReady,
];
