import { definedFields } from "../definedFields";
import type { Document, DocumentBody, DocxPackage } from "../document";
import type { Mutable } from "../formatting";
import { tieToSource } from "../source";
import { preloadFonts } from "../webFonts";
import { addThreads, THREADS } from "./commentThreads";
import { isMedia, TOO_LARGE, unzipDocx } from "./docxPackage";
import { explainDamage } from "./explainDamage";
import { getMapCaseInsensitive } from "./getMapCaseInsensitive";
import { findHidingStyles } from "./hideByStyle";
import { buildMediaMap } from "./media";
import { findPictures } from "./packedPictures";
import { parseComments } from "./parseComments";
import { parseDocumentBody, type ReadBody } from "./parseDocumentBody";
import { parseHeadersAndFooters } from "./parseHeadersFooters";
import { parseLayoutSettings } from "./parseLayoutSettings";
import { parseNotesContent } from "./parseNotes";
import { parseNumbering } from "./parseNumbering";
import { parseStyleDefinitions } from "./parseStyles";
import { parseTheme } from "./parseTheme";
import type { ReadingContext } from "./readingContext";
import { ReadingStages } from "./readingStages";
import { parseRelationships } from "./relationships";
import { extractAllTemplateVariables } from "./templateVariables";

export type DocxInput = ArrayBuffer | ArrayBufferView | Pick<Blob, "arrayBuffer">;

export type ParseDocxOptions = Readonly<{
  onProgress?: (stage: string, percent: number) => void;
  /** Waits for the document's fonts to load; like the other three, on unless it is false. */
  preloadFonts?: boolean;
  parseHeadersFooters?: boolean;
  parseNotes?: boolean;
  detectVariables?: boolean;
  /** Leaves the pictures packed: each image then names its media file's `address`. */
  keepsPicturesPacked?: boolean;
  /**
   * Receives the document as soon as its body has been read: without headers, footers, notes and
   * comments. The comments are added to that same body later.
   */
  onFirstPhaseComplete?: (partialDocument: Document) => void;
  /**
   * Receives the first pages of a long text, as they will look in the end, while the others are still
   * being read.
   */
  onBeginning?: (beginning: Document) => void;
}>;

/** Reads a DOCX package. Fails with one message that can be shown to the author. */
export async function parseDocx(
  input: DocxInput,
  options: ParseDocxOptions = {},
): Promise<Document> {
  const buffer = await toArrayBuffer(input);
  try {
    return await readPackage(buffer, options);
  } catch (error) {
    const reason = (error instanceof Error && error.message) || String(error);
    // The stack or the memory was too small for it.
    const message = error instanceof RangeError ? TOO_LARGE : reason;
    console.error("[parseDocx] Failed to parse DOCX:", message, error);
    throw new Error(`Failed to parse DOCX: ${message}`, { cause: error });
  }
}

/** The bytes themselves, or a copy of those in a view or file. */
export async function toArrayBuffer(input: DocxInput): Promise<ArrayBuffer> {
  if (input instanceof ArrayBuffer) return input;
  if (ArrayBuffer.isView(input)) {
    return new Uint8Array(input.buffer, input.byteOffset, input.byteLength).slice().buffer;
  }
  // What comes from another thread may be anything.
  if (typeof input?.arrayBuffer === "function") return input.arrayBuffer();
  throw new TypeError(`Unsupported DocxInput type: ${input === null ? "null" : typeof input}`);
}

/** Many packages hold their styles a second time, for programs of long ago. */
const isOfText = (path: string) =>
  !/^(docProps|customXml)\/|\/(stylesWithEffects|webSettings|fontTable)\.xml$/i.test(path);

async function readPackage(
  originalBuffer: ArrayBuffer,
  {
    onProgress = () => {},
    onFirstPhaseComplete,
    onBeginning,
    preloadFonts: wantsFonts = true,
    parseHeadersFooters: wantsHeadersFooters = true,
    parseNotes: wantsNotes = true,
    detectVariables: wantsVariables = true,
    keepsPicturesPacked = false,
  }: ParseDocxOptions,
): Promise<Document> {
  const stages = new ReadingStages(onProgress);
  const isWanted = (path: string) => isOfText(path) && !(keepsPicturesPacked && isMedia(path));
  const raw = await stages.run("unzip", () => unzipDocx(originalBuffer, isWanted));
  const rels = await stages.run("relationships", () => parseRelationships(raw.documentRels));
  const theme = await stages.run("theme", () => parseTheme(raw.themeXml));
  const styles = await stages.run("styles", () =>
    raw.stylesXml ? parseStyleDefinitions(raw.stylesXml, theme) : undefined,
  );
  const numbering = await stages.run("numbering", () => parseNumbering(raw.numberingXml));
  const media = await stages.run("media", () =>
    keepsPicturesPacked ? findPictures(originalBuffer) : buildMediaMap(raw.media),
  );
  const layoutSettings = parseLayoutSettings(raw.settingsXml);
  const styleMap = styles && new Map(styles.styles.map((style) => [style.styleId, style]));
  const context = definedFields<ReadingContext>({
    styles: styleMap,
    hidingStyles: findHidingStyles(styleMap),
    theme,
    numbering,
    rels,
    media,
  });

  const readHeadersFooters = () =>
    explainDamage("headers or footers", () => parseHeadersAndFooters(raw, context));
  const readNotes = () => explainDamage("notes", () => parseNotesContent(raw, context));
  const toPackage = (document: DocumentBody) =>
    definedFields<DocxPackage>({
      document,
      layoutSettings,
      styles,
      theme,
      numbering: numbering.definitions,
      relationships: rels,
      media,
    });

  let besideText:
    | (ReturnType<typeof readHeadersFooters> & ReturnType<typeof readNotes>)
    | undefined;
  const handOver = (beginning: ReadBody) => {
    besideText = { ...readHeadersFooters(), ...readNotes() };
    onBeginning?.({
      package: { ...toPackage(beginning.body), ...besideText },
      originalBuffer,
      source: beginning.source,
      isBeginning: true,
    });
  };
  const { body, source } = await stages.run("documentBody", () =>
    explainDamage(null, () =>
      parseDocumentBody(raw.documentXml, context, raw.mainPart, onBeginning && handOver),
    ),
  );
  const document: Mutable<DocumentBody> = body;
  const firstParts = toPackage(document);
  const shared = { originalBuffer, source };
  if (onFirstPhaseComplete) {
    const partialDocument: Document = { package: firstParts, ...shared };
    tieToSource(partialDocument);
    onFirstPhaseComplete(partialDocument);
  }

  const headersFooters = await stages.runIf(
    wantsHeadersFooters,
    "headersFooters",
    () => besideText ?? readHeadersFooters(),
  );
  const notes = await stages.runIf(
    wantsNotes,
    "footnotesEndnotes",
    () => besideText ?? readNotes(),
  );
  const comments = await stages.run("comments", () =>
    explainDamage("comments", () =>
      addThreads(
        parseComments(raw.commentsXml, context),
        getMapCaseInsensitive(raw.allXml, THREADS),
      ),
    ),
  );
  if (comments.length > 0) document.comments = comments;
  const templateVariables = await stages.runIf(wantsVariables, "variables", () =>
    extractAllTemplateVariables(body.content),
  );
  await stages.runIf(wantsFonts, "fonts", () => preloadFonts(theme, styles, body));

  return stages.finish(() => {
    const complete = definedFields<Document>({
      package: { ...firstParts, ...headersFooters, ...notes },
      ...shared,
      templateVariables,
    });
    tieToSource(complete);
    return complete;
  });
}
