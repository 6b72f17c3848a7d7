/*
 * Wraps one document model in an agent that programs can question, edit, fill and save. Questions
 * are answered from the model, while edits become commands whose result goes into a new agent.
 * Values for template variables are collected on the agent itself and go along with single edits.
 * Filling first saves the current state to bytes, runs the template engine on them and parses the
 * outcome. Saving picks one of three ways: the original bytes as they are, the original package
 * with changes put in, or a new package.
 */
import { countWords } from "../../model/countWords";
import type { Document } from "../../model/document";
import type { ParagraphFormatting, TextFormatting } from "../../model/formatting";
import { type DocxInput, parseDocx } from "../../model/read/parseDocx";
import { DEFAULT_THEME } from "../../model/read/parseTheme";
import { createDocx } from "../save/createDocx";
import { repackDocxInPlace } from "../save/repackDocx";
import {
  type AgentContext,
  describeDocument,
  describeStyles,
  type StyleInfo,
} from "./agentContext";
import { type FormattedSegment, getBodyText, getFormattedSegments } from "./bodyText";
import { detectVariables } from "./detectVariables";
import type { DocumentCommand, DocumentPosition, DocumentRange } from "./documentCommand";
import { executeCommand, executeCommands } from "./executeCommand";

const DOCX_MIME_TYPE = "application/vnd.openxmlformats-officedocument.wordprocessingml.document";
const WORDS_PER_PAGE = 500;

type Formatting = Readonly<{ formatting?: TextFormatting }>;

/**
 * Reads, edits, fills and saves one document for programs. An edit gives a new agent and leaves this
 * one as it is; all that an agent collects itself are values for template variables.
 */
export class DocumentAgent {
  private readonly _document: Document;
  private _pendingVariables: Readonly<Record<string, string>> = {};

  /** Bytes are not read, only kept to be filled as a template; `fromBuffer` reads them. */
  constructor(source: Document | ArrayBuffer | ArrayBufferView) {
    // An ArrayBuffer is kept without a copy and so must not be changed afterwards; a view is
    // copied, since it may cover just a part of its buffer.
    if (source instanceof ArrayBuffer) this._document = createUnreadDocument(source);
    else if (ArrayBuffer.isView(source)) this._document = createUnreadDocument(copyBytes(source));
    else this._document = source;
  }

  static async fromBuffer(bytes: DocxInput): Promise<DocumentAgent> {
    return new DocumentAgent(await parseDocx(bytes));
  }

  static fromDocument(document: Document): DocumentAgent {
    return new DocumentAgent(document);
  }

  /** The very document that the agent was given. */
  getDocument(): Document {
    return this._document;
  }

  getText(): string {
    return getBodyText(this._document.package.document);
  }

  getFormattedText(): FormattedSegment[] {
    return getFormattedSegments(this._document.package.document);
  }

  /**
   * The names found in the document, whether or not values have been set for them.
   */
  getVariables(): readonly string[] {
    return detectVariables(this._document);
  }

  getStyles(): StyleInfo[] {
    return describeStyles(this._document.package.styles);
  }

  /** An estimate: nothing is laid out. */
  getPageCount(): number {
    // 500 words give 1 page and 501 give 2; an empty text has 0 words but still counts as 1 page.
    return Math.max(1, Math.ceil(this.getWordCount() / WORDS_PER_PAGE));
  }

  getWordCount(): number {
    return countWords(this.getText());
  }

  getCharacterCount(includeSpaces = true): number {
    const text = this.getText();
    // Without spaces, tabs and line breaks drop out as well: "a\tb" counts 3 or 2.
    return (includeSpaces ? text : text.replace(/\s/g, "")).length;
  }

  /**
   * Counts the blocks that lie directly in the body. Paragraphs inside table cells are left out,
   * although their text is part of `getText`.
   */
  getParagraphCount(): number {
    return this.countBlocks("paragraph");
  }

  getTableCount(): number {
    return this.countBlocks("table");
  }

  getAgentContext(outlineMaxChars = 100): AgentContext {
    return describeDocument(this._document, outlineMaxChars);
  }

  /**
   * Like the editing methods after it, this just packs its arguments into a command for `edit`.
   * The result must be used, as this agent keeps its old text.
   */
  insertText(position: DocumentPosition, text: string, { formatting }: Formatting = {}) {
    return this.edit({ type: "insertText", position, text, formatting });
  }

  replaceRange(range: DocumentRange, text: string, { formatting }: Formatting = {}) {
    return this.edit({ type: "replaceText", range, text, formatting });
  }

  deleteRange(range: DocumentRange) {
    return this.edit({ type: "deleteText", range });
  }

  applyFormatting(range: DocumentRange, formatting: TextFormatting) {
    return this.edit({ type: "formatText", range, formatting });
  }

  applyStyle(paragraphIndex: number, styleId: string) {
    return this.edit({ type: "applyStyle", paragraphIndex, styleId });
  }

  applyParagraphFormatting(paragraphIndex: number, formatting: ParagraphFormatting) {
    return this.edit({ type: "formatParagraph", paragraphIndex, formatting });
  }

  insertTable(
    position: DocumentPosition,
    rows: number,
    columns: number,
    { data, hasHeader }: Pick<DocumentCommand<"insertTable">, "data" | "hasHeader"> = {},
  ) {
    return this.edit({ type: "insertTable", position, rows, columns, data, hasHeader });
  }

  insertImage(
    position: DocumentPosition,
    src: string,
    { width, height, alt }: Pick<DocumentCommand<"insertImage">, "width" | "height" | "alt"> = {},
  ) {
    return this.edit({ type: "insertImage", position, src, width, height, alt });
  }

  insertHyperlink(
    range: DocumentRange,
    url: string,
    {
      displayText,
      tooltip,
    }: Pick<DocumentCommand<"insertHyperlink">, "displayText" | "tooltip"> = {},
  ) {
    return this.edit({ type: "insertHyperlink", range, url, displayText, tooltip });
  }

  removeHyperlink(range: DocumentRange) {
    return this.edit({ type: "removeHyperlink", range });
  }

  insertParagraphBreak(position: DocumentPosition) {
    return this.edit({ type: "insertParagraphBreak", position });
  }

  mergeParagraphs(startParagraphIndex: number, count: number) {
    return this.edit({ type: "mergeParagraphs", paragraphIndex: startParagraphIndex, count });
  }

  /** The new agent has no values for template variables yet. */
  executeCommands(commands: readonly DocumentCommand[]): DocumentAgent {
    // The commands run on the document in one call, and the result skips `edit`, which is what
    // would carry the values over.
    return new DocumentAgent(executeCommands(this._document, commands));
  }

  /**
   * Unlike an edit, this changes the agent and returns it, so that calls can be chained.
   */
  setVariable(name: string, value: string): this {
    return this.setVariables({ [name]: value });
  }

  setVariables(values: Readonly<Record<string, string>>): this {
    // A name that is set twice keeps the later value. The new object leaves those handed out
    // earlier as they were.
    this._pendingVariables = { ...this._pendingVariables, ...values };
    return this;
  }

  getPendingVariables(): Record<string, string> {
    // A copy, so that a caller who changes it does not change the agent.
    return { ...this._pendingVariables };
  }

  clearPendingVariables(): this {
    this._pendingVariables = {};
    return this;
  }

  /**
   * Fills the document as a template, with these values and those that were set before. Without any
   * value the agent itself comes back.
   */
  async applyVariables(values: Readonly<Record<string, string>> = {}): Promise<DocumentAgent> {
    // Values given here win over pending ones of the same name: a pending "Ann" and a given "Bob"
    // fill in "Bob". The pending values stay set on this agent.
    const allValues = { ...this._pendingVariables, ...values };
    if (Object.keys(allValues).length === 0) return this;
    // Checked before the engine is loaded. Even a document that could be saved as a new package is
    // refused here.
    if (!this._document.originalBuffer) {
      throw new Error("Cannot apply variables: no original buffer for processing");
    }
    // Few documents are templates, so the engine is loaded when one is.
    const { processTemplate } = await import("./processTemplate");
    // Saving first brings earlier edits into the template. The agent that comes back is freshly
    // parsed and has no pending values.
    return DocumentAgent.fromBuffer(processTemplate(await this.toBuffer(), allValues));
  }

  /** The document as a DOCX package, in the state that it has now. */
  toBuffer = async (): Promise<ArrayBuffer> => (await this.toBlob()).arrayBuffer();

  /** What was not changed is not moved. */
  async toBlob(mimeType = DOCX_MIME_TYPE): Promise<Blob> {
    const { originalBuffer, source, package: parts } = this._document;
    // No `source` and no blocks is the state that the constructor gives to bare bytes. Repacking
    // that empty body would lose the content, so the bytes are returned instead. A document with a
    // `source` is repacked even if its body is empty.
    const isUnread = !source && parts.document.content.length === 0;
    if (originalBuffer && !isUnread) {
      const docx = await repackDocxInPlace(this._document);
      // The type of a Blob is fixed, so a slice over its full length is taken to give it the
      // wanted one.
      return docx.slice(0, docx.size, mimeType);
    }
    // Reached by unread bytes, which go out unchanged, and by documents without original bytes,
    // for which a package is created.
    return new Blob([originalBuffer ?? (await createDocx(this._document))], { type: mimeType });
  }

  private edit(command: DocumentCommand): DocumentAgent {
    // The values are copied into the new agent, so setting one later on either agent does not
    // reach the other.
    return new DocumentAgent(executeCommand(this._document, command)).setVariables(
      this._pendingVariables,
    );
  }

  private countBlocks(type: "paragraph" | "table"): number {
    return this._document.package.document.content.filter((block) => block.type === type).length;
  }
}

const createUnreadDocument = (originalBuffer: ArrayBuffer): Document => ({
  package: {
    document: { content: [] },
    theme: DEFAULT_THEME,
    numbering: { abstractNums: [], nums: [] },
    relationships: new Map(),
    media: new Map(),
  },
  originalBuffer,
});

/** Just those that the view covers: the buffer behind it may hold more. */
const copyBytes = ({ buffer, byteOffset, byteLength }: ArrayBufferView): ArrayBuffer =>
  new Uint8Array(buffer, byteOffset, byteLength).slice().buffer;
