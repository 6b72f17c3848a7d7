import { Fragment, type Node } from "prosemirror-model";
import { type EditorState, TextSelection } from "prosemirror-state";
import type { DirectEditorProps } from "prosemirror-view";
import { ComposingView } from "../../schema/input/ComposingView";
import { isForInputMethod } from "../../schema/input/typeText";
import { FarTextParser, hideFarText, movePlace, placeOf } from "./longText";

/** Milliseconds that a screen reader waits at most for typed letters, while the pages come first. */
const PATIENCE_MS = 500;
/** At these the browser or the toolkit goes by what the element shows, */
const READING_EVENTS = ["focus", "keydown", "beforeinput"];
/** and the toolkit still does so for some milliseconds. */
const READING_MS = 50;
/** Blocks that are shown in a few milliseconds. */
const BLOCKS_PER_STEP = 500;

/**
 * An editing view that nobody sees. It shows typed letters when the pages are painted, or the author does
 * anything but type: until then the browser has nothing to lay out but the pages. Plug-ins hear of
 * each state as soon as it holds; they must not go by what the element shows.
 */
export class DeferredView extends ComposingView {
  private idleCall = 0;
  private readingUntil = 0;
  /** Around this place a long paragraph is shown. */
  private near = placeOf(this.state);
  /** What the element shows; the toolkit keeps it to itself as well. */
  declare private readonly docView: {
    node: Node;
    update: (doc: Node, ...decorations: unknown[]) => boolean;
  };

  constructor(host: HTMLElement, props: DirectEditorProps) {
    const { state } = props;
    super(host, {
      domParser: new FarTextParser(() => this.state.doc),
      ...props,
      // The toolkit would show all of it at first.
      state: Object.create(state, { doc: { value: hideFarText(state.doc, placeOf(state)) } }),
    });
    const catchUp = (event: Event) => {
      if (isLetter(event)) return;
      if (isReplacement(event)) this.keepSelected(event.getTargetRanges()[0]);
      this.catchUp();
      this.readingUntil = performance.now() + READING_MS;
    };
    for (const type of READING_EVENTS) this.dom.addEventListener(type, catchUp, { capture: true });
    this.takeFocusAtCaret();
    this.showNearText();
    this.updateState(state);
  }

  /** `state` holds at once, and is shown when there is time. */
  updateStateLater(state: EditorState): void {
    if (performance.now() < this.readingUntil) {
      this.updateState(state);
      return;
    }
    this.updateWhenIdle(this.catchUp);
    this.holdState(state);
  }

  override updateState(state: EditorState): void {
    cancelIdleCallback(this.idleCall);
    super.updateState(state);
  }

  override destroy(): void {
    cancelIdleCallback(this.idleCall);
    super.destroy();
  }

  /**
   * Whoever gives the element the keyboard: with that alone, the browser would look for a place for its caret
   * in the whole book.
   */
  private takeFocusAtCaret(): void {
    const { dom } = this;
    dom.focus = (options) => {
      if (this.editable && !this.isDestroyed && !this.hasFocus()) {
        const { selection } = this.shown ?? this.state;
        const { node, offset } = this.domAtPos(selection.head);
        dom.ownerDocument.getSelection()?.collapse(node, offset);
      }
      HTMLElement.prototype.focus.call(dom, options);
    };
  }

  /**
   * The rest of a book has thousands of blocks. Those far behind the caret follow one step at a time; and a
   * long paragraph is never shown whole.
   */
  private showNearText(): void {
    const { docView } = this;
    const update = docView.update.bind(docView);
    docView.update = (doc, ...decorations) => {
      const reach = Math.max(docView.node.childCount, this.state.selection.$to.index(0));
      const end = reach + BLOCKS_PER_STEP;
      this.near = movePlace(this.near, this.state);
      const shown = hideFarText(doc, this.near);
      if (end >= doc.childCount) return update(shown, ...decorations);
      this.updateWhenIdle(() => this.updateState(this.state));
      return update(doc.copy(Fragment.from(shown.children.slice(0, end))), ...decorations);
    };
  }

  /**
   * The browser has selected the word that it is about to replace. With typed letters that were not
   * shown yet the caret would come back, and the new word stand there beside the old one.
   */
  private keepSelected(word: StaticRange | undefined): void {
    const { shown, state } = this;
    if (!shown || !word) return;
    const { to } = shown.selection;
    const findPos = (container: globalThis.Node, offset: number) => {
      const pos = this.posAtDOM(container, offset);
      return pos > to ? pos + state.selection.to - to : pos;
    };
    const start = findPos(word.startContainer, word.startOffset);
    const end = findPos(word.endContainer, word.endOffset);
    this.catchUp();
    const { doc, tr } = this.state;
    this.dispatch(tr.setSelection(TextSelection.create(doc, start, end)));
  }

  private updateWhenIdle(update: () => void): void {
    cancelIdleCallback(this.idleCall);
    this.idleCall = requestIdleCallback(update, { timeout: PATIENCE_MS });
  }

  private catchUp = () => {
    if (this.shown) this.updateState(this.state);
  };
}

const isReplacement = (event: Event): event is InputEvent =>
  event instanceof InputEvent && event.inputType === "insertReplacementText";

const isLetter = (event: Event) =>
  event instanceof KeyboardEvent &&
  [...event.key].length === 1 &&
  !(event.ctrlKey || event.metaKey || event.altKey || isForInputMethod(event));
