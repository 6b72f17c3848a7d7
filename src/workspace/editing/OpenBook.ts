import { Fragment, type Node } from "prosemirror-model";
import type { RefObject } from "react";
import { versionOf } from "../../editor/schema/base/arrivingText";
import { nodesAsRead } from "../../editor/state/convert/blockOrigins";
import { Subscribable } from "../../editor/state/history/Subscribable";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import { Listeners } from "../../model/Listeners";
import { PluginSwitches } from "../../plugins/analysis/PluginSwitches";
import { StoryPages } from "../../plugins/storyPages/StoryPages";
import type { DocxBytes } from "../../services/docxFile";
import type { BookRecord } from "../../services/records/bookRecord";
import type { WholeText } from "../draftSync/BookDraft";
import type { ShownText } from "../draftSync/textChanges";

interface OpenBookState {
  /** The record as this screen knows it, with what was changed here. */
  readonly book: BookRecord;
  /** What the editor was given. */
  readonly docxEditBuffer: ArrayBuffer;
  /** The text as it was last written: what its size and its page geometry are read from. */
  readonly latestDocx: DocxBytes;
  /** There are edits that neither a file nor a version has. */
  readonly isDirty: boolean;
  /** What the top bar says of the book: how an analysis goes, and what has failed. Empty for nothing. */
  readonly status: string;
  readonly error: string;
}

interface OpenBookOptions {
  book: BookRecord;
  docxBuffer: ArrayBuffer;
  /** The bytes are a safety copy: the service has an older text. */
  isRecovered?: boolean;
  /** What the top bar says at first. */
  openingMessage?: string;
  /** Takes a record that the service has changed. */
  onBookUpdated: (book: BookRecord) => void;
  /** Puts a fresh editor with this text in the place of the one that is open. */
  onReopen: (docx: ArrayBuffer) => void;
}

let opened = 0;

/**
 * What the parts of the editing screen share while one book is open; another book gets another one.
 * Whoever waits for an answer keeps this object: what comes too late then changes nothing on the screen.
 */
export class OpenBook extends Subscribable<OpenBookState> {
  /** Another one for each editor. */
  readonly key = ++opened;
  readonly docxEditorRef: RefObject<DocxEditorHandle | null> = { current: null };
  readonly pluginSwitches = new PluginSwitches();
  readonly storyPages = new StoryPages();
  readonly isRecovered: boolean;
  /** Whether the screen still shows it. */
  isShown = true;
  /** The book's id as the page around the screen knows it. */
  outerId: string;

  readonly #options: OpenBookOptions;
  readonly #editListeners = new Listeners();
  readonly #selectionListeners = new Listeners();
  #firstText?: Node;
  /** The text as the editor last reported it, and as it was last stored. */
  #reportedText: unknown;
  #storedText: unknown;
  /** Changes of headers, notes and whatever else is not in the text. */
  #editsBesideText = 0;

  constructor(options: OpenBookOptions) {
    const { book, docxBuffer, isRecovered = false, openingMessage = "" } = options;
    super({
      book,
      docxEditBuffer: docxBuffer,
      latestDocx: docxBuffer,
      isDirty: isRecovered,
      status: openingMessage,
      error: "",
    });
    this.outerId = book.id;
    this.isRecovered = isRecovered;
    this.#options = options;
  }

  /** To be called with everything that changes the text. Runs for every report of the editor. */
  noteEdit = () => {
    const text = this.#readVersion();
    const isOfText = text !== this.#reportedText;
    this.#reportedText = text;
    if (!isOfText) this.#editsBesideText += 1;
    // The report comes after the letters, which may have been stored meanwhile.
    const isStored = isOfText && text === this.#storedText;
    if (!isStored && !this.snapshot.isDirty) this.#set({ isDirty: true });
    this.#editListeners.tell();
  };

  /** Runs for every step of the caret. */
  noteSelection = () => {
    // What a book opens with is no edit.
    this.#firstText ??= this.readText();
    this.#reportedText ??= this.#readVersion();
    this.#selectionListeners.tell();
  };

  /** Like all that subscribe, it gives back the function that ends it. */
  onEdit = this.#editListeners.add;

  onSelection = this.#selectionListeners.add;

  updateBook = (update: (book: BookRecord) => BookRecord) =>
    this.#set({ book: update(this.snapshot.book) });

  /**
   * Gives the page around the screen a record that the service has changed. Here only its id counts, since
   * a new version may have got another one; the rest is for `updateBook`.
   */
  handOver(book: BookRecord): void {
    if (!this.isShown) return;
    const { id } = book;
    this.outerId = id;
    if (id !== this.snapshot.book.id) this.updateBook((before) => ({ ...before, id }));
    this.#options.onBookUpdated(book);
  }

  tell(message: Partial<Pick<OpenBookState, "status" | "error">>): void {
    this.#set(message);
  }

  /** Answers whether the text is still the one that it is now. */
  rememberText = (): (() => boolean) => {
    const text = this.#readVersion();
    const edits = this.#editsBesideText;
    return () => this.#readVersion() === text && this.#editsBesideText === edits;
  };

  /** What a safety copy has to hold. */
  readShown = (): ShownText | undefined => {
    const doc = this.readText();
    return doc && { doc, isBeginning: this.#isBeginning, editsBesideText: this.#editsBesideText };
  };

  /** What the editor was given, with the text that it showed before the first edit. */
  findOpened = (): WholeText | undefined => {
    const nodes = this.#firstText && nodesAsRead(this.#firstText);
    const doc = nodes && this.#firstText?.copy(Fragment.from(nodes));
    if (!doc) return undefined;
    const shown = { doc, isBeginning: this.#isBeginning, editsBesideText: 0 };
    return { docx: this.snapshot.docxEditBuffer, shown };
  };

  get #isBeginning(): boolean {
    return this.docxEditorRef.current?.getDocument()?.isBeginning === true;
  }

  /** The text with every letter that was typed. */
  readText = () => this.docxEditorRef.current?.getEditorRef()?.getState()?.doc;

  /** The same object until the author changes the text. */
  #readVersion() {
    const text = this.readText();
    return text && versionOf(text);
  }

  /** The editor waits for a short pause before it reports what was typed. */
  hasUnreportedEdits = () => {
    const text = this.#readVersion();
    return text !== undefined && this.#reportedText !== undefined && text !== this.#reportedText;
  };

  /**
   * The text as DOCX. It is read before the first wait, unless the editor is still loading. Null while
   * the editor has none; fails when it can't be written.
   */
  async writeDocx(): Promise<Blob | null> {
    const editor = this.docxEditorRef.current;
    if (!editor?.getAgent()) return null;
    const docx = await editor.saveAsBlob();
    if (!docx) throw new Error("The text could not be written as DOCX.");
    return docx;
  }

  /** The text has been stored as these bytes. `isNewest` says that nothing was written since. */
  noteStored(latestDocx: DocxBytes, isNewest: boolean): void {
    if (isNewest) this.#storedText = this.#readVersion();
    this.#set({ latestDocx, isDirty: this.snapshot.isDirty && !isNewest });
  }

  /** Leaves this text for another one of the same book, such as a version that was restored. */
  reopen(docx: ArrayBuffer): void {
    if (this.isShown) this.#options.onReopen(docx);
  }

  #set(changes: Partial<OpenBookState>) {
    this.setSnapshot({ ...this.snapshot, ...changes });
  }
}
