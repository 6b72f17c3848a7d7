import type { Mark } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import { type DirectEditorProps, EditorView } from "prosemirror-view";
import { replacingMarks } from "../marks/currentMarks";
import { typeText } from "./typeText";

/** The toolkit keeps this method to itself. */
const PLUGIN_UPDATE = "updatePluginViews";

/** The text's history takes the transactions of one "composition" for one step. */
const COMPOSITION = "composition";

/** Marks transactions that show a word which is still being composed, or take it away again. */
const PREVIEW = "preview";

/** What such a transaction does is no edit yet: it is neither tracked nor undone. */
export const isPreview = (transaction: Transaction) => transaction.getMeta(PREVIEW) === true;

/** What an input method has made so far, where the state shows it, and what it will look like. */
type Preview = Readonly<{
  pos: number;
  text: string;
  marks: readonly Mark[];
  storedMarks: readonly Mark[] | null;
}>;

/**
 * An editing view for input methods, which make one sign of several keys. The browser writes what they compose
 * into the element, wherever its own caret stands; of that only the text counts. It is shown at the
 * caret of the state while it grows, and typed when it is done. Until then nothing else changes the
 * element, or the browser would lose sight of its sign.
 */
export class ComposingView extends EditorView {
  /** What the element still shows, while that is not `state`. */
  protected shown: EditorState | null = null;
  /** What the plug-ins heard of last. */
  private known = this.state;
  /** While there is one, the element is left alone. */
  private preview: Preview | null = null;
  private caretCall = 0;
  /** Stands for the deletion of the text in whose place a word is composed. */
  private replacement: object | null = null;
  /** Reads what the browser has changed in the element; the toolkit keeps it to itself as well. */
  declare private readonly domObserver: {
    flush: (...args: unknown[]) => void;
    pendingRecords: () => MutationRecord[];
    registerMutation: (record: MutationRecord, added: globalThis.Node[]) => void;
  };

  constructor(host: HTMLElement, props: DirectEditorProps) {
    super(host, {
      ...props,
      handleDOMEvents: {
        ...props.handleDOMEvents,
        compositionstart: () => this.startComposing(),
        compositionupdate: (_view, { data }) => this.showComposed(data),
        compositionend: (_view, { data }) => this.endComposing(data),
        keydown: (_view, { isComposing }) => {
          if (isComposing) return true;
          this.finishComposing();
          this.restoreCaret();
          return false;
        },
      },
    });
    // A dead key can still wait for its letter: what is pasted would go with its sign.
    this.dom.addEventListener("paste", () => this.finishComposing(), { capture: true });
    const { domObserver } = this;
    const readChanges = domObserver.flush.bind(domObserver);
    domObserver.flush = (...args) => {
      if (!this.preview) readChanges(...args);
    };
    const { dispatch } = this;
    this.dispatch = (transaction) => {
      if (this.replacement) transaction.setMeta(COMPOSITION, this.replacement);
      const { preview } = this;
      const pos = preview && transaction.mapping.map(preview.pos, -1);
      dispatch(transaction);
      if (this.preview && pos !== null) this.preview = { ...this.preview, pos };
    };
    // The toolkit would tell them of all that came since the last state that it has shown.
    const tellPlugins = this[PLUGIN_UPDATE].bind(this);
    this[PLUGIN_UPDATE] = () => {
      const before = this.known;
      this.known = this.state;
      tellPlugins(before);
    };
  }

  override get composing(): boolean {
    return Boolean(this.preview);
  }

  override updateState(state: EditorState): void {
    if (this.preview) {
      this.holdState(state);
      return;
    }
    this.state = this.shown ?? this.state;
    this.shown = null;
    super.updateState(state);
  }

  /** `state` holds at once; the element does not show it yet. */
  protected holdState(state: EditorState): void {
    this.shown ??= this.state;
    this.state = state;
    this[PLUGIN_UPDATE]();
  }

  override destroy(): void {
    this.stopCaretCall();
    super.destroy();
  }

  /** To be called before the caret goes elsewhere: what has been composed is typed where it stands. */
  finishComposing(): void {
    if (this.preview) {
      this.dom.blur();
      this.focus();
    }
    if (this.preview) this.endComposing(this.preview.text);
    this.replacement = null;
  }

  private startComposing(): true {
    const isTextSelected = this.dom.ownerDocument.getSelection()?.isCollapsed === false;
    // The author's last key may just have moved the browser's caret, and a sign that gets an accent is selected
    // by the browser.
    if (isTextSelected || !this.caretCall) this.domObserver.flush();
    this.stopCaretCall();
    const { selection, storedMarks, tr } = this.state;
    const marks = replacingMarks(this.state);
    const preview = {
      pos: selection.head,
      text: "",
      marks,
      storedMarks: selection.empty ? storedMarks : marks,
    };
    // The browser's caret will stand where the selection began. Were the text shown that stays there, marked as
    // deleted, that could be in a tab, where the input method ends: the browser takes it out of the element
    // itself. Joining paragraphs, however, it would lose sight of its sign.
    if (selection.$from.sameParent(selection.$to)) this.preview = preview;
    if (!selection.empty) {
      this.replacement = {};
      this.dispatch(tr.deleteSelection());
    }
    this.preview = { ...preview, pos: this.state.selection.head };
    return true;
  }

  private showComposed(text: string): true {
    const { preview, state } = this;
    if (!preview || preview.text === text) return true;
    const { pos, marks, storedMarks } = preview;
    const end = pos + preview.text.length;
    const tr = state.tr.setMeta(PREVIEW, true).setMeta("addToHistory", false);
    if (text) tr.replaceWith(pos, end, state.schema.text(text, marks));
    else tr.delete(pos, end).setStoredMarks(storedMarks);
    this.preview = { ...preview, text };
    this.dispatch(tr);
    return true;
  }

  private endComposing(text: string): true {
    this.showComposed("");
    const added: globalThis.Node[] = [];
    for (const record of this.domObserver.pendingRecords().splice(0)) {
      this.domObserver.registerMutation(record, added);
    }
    this.preview = null;
    if (text) typeText(this, text);
    this.updateState(this.state);
    this.showCaret();
    // The browser moves its caret once more after this event.
    this.caretCall = window.setTimeout(() => this.restoreCaret());
    return true;
  }

  /** Also before a key moves the caret: what it has done must stay. */
  private restoreCaret(): void {
    if (this.caretCall) this.showCaret();
    this.stopCaretCall();
  }

  private stopCaretCall(): void {
    clearTimeout(this.caretCall);
    this.caretCall = 0;
  }

  /** Beside a tab the browser has none any more when it has taken back its own sign. */
  private showCaret(): void {
    if (this.hasFocus() && !this.shown) this.focus();
  }
}
