/*
 * Opens the package a document came from, writes back only those parts whose content differs, and
 * hands out the result as a buffer or a blob. Headers and footers are written first, since their
 * new relationship ids go into the `edit` function that the main part is then written with.
 * Comments, numbering, styles and notes follow, sharing one archive and one set of main-part
 * relationships through `saving`. Those relationships are saved after the part writers, because
 * writing a part may add to them. The core properties come last, just before the archive is
 * packed.
 */
import type { Comment, Document } from "../../model/document";
import { pauseIfDue } from "../../model/pauseIfDue";
import { THREADS } from "../../model/read/commentThreads";
import { parseComments } from "../../model/read/parseComments";
import { isOfKind } from "../../model/read/relationships";
import { isAsRead } from "../../model/source";
import { type Note, serializeNote, serializeNotesPart } from "../write/notesPart";
import { serializeComments } from "../write/serializeComments";
import { serializeDocument } from "../write/serializeDocument";
import { serializeStylesPart } from "../write/stylesPart";
import { addNotes } from "./addNotes";
import { addStyles } from "./addStyles";
import { updateCoreProperties } from "./coreProperties";
import { DocxArchive } from "./DocxArchive";
import { encodeText } from "./encodeText";
import { replaceLostNotes } from "./lostNotes";
import { type Saving, serializeHeadersFootersToZip } from "./marginalia";
import { addNumbering, serializeNumberingPart } from "./numberingPart";
import { PartRelationships } from "./PartRelationships";
import { writeOnlyPart } from "./packageParts";
import { type EditRecord, isHeaderFooterReference, replaceRecords } from "./records";
import { withReferences } from "./references";
import { withReplies } from "./replyMarks";
import { rewriteComments } from "./rewriteComments";
import { rewritePart } from "./rewritePart";
import { createSmallIds } from "./smallIds";
import { SourceTexts } from "./sourceTexts";
import { tieThreads } from "./tieThreads";
import { withoutComments } from "./withoutComments";

export type RepackOptions = Readonly<{
  /** From 0 to 9. */
  compressionLevel?: number;
  /**
   * On unless it is set to false, and without effect when the core properties cannot be read.
   */
  updateModifiedDate?: boolean;
  /** Only together with the date. */
  modifiedBy?: string;
}>;

/**
 * Saves a document into the package that it was read from. What nobody changed stays there as it was,
 * and the document itself is not changed either.
 */
export const repackDocx = async (
  document: Document,
  options?: RepackOptions,
): Promise<ArrayBuffer> => (await repackDocxInPlace(document, options)).arrayBuffer();

/** The same without moving what stays: the browser has it beside the page. */
export async function repackDocxInPlace(
  document: Document,
  { compressionLevel = 6, updateModifiedDate = true, modifiedBy }: RepackOptions = {},
): Promise<Blob> {
  // `source` may be missing although the buffer is there; the main part is then looked for at its
  // usual path and serialized whole.
  const { originalBuffer, source } = document;
  if (!originalBuffer) {
    throw new Error(
      "Cannot repack document: no original buffer for round-trip. Use createDocx() for new documents.",
    );
  }
  await pauseIfDue(); // What led to the save may have taken its time.
  const archive = await DocxArchive.open(originalBuffer);
  const mainPart = source?.entry ?? "word/document.xml";
  const relationships = await PartRelationships.read(archive, mainPart);
  const mainText = await archive.read(mainPart);
  await pauseIfDue();
  const commentsText = await archive.read(COMMENTS);
  // One function serves the headers, the body and the comments, so a comment gets the same id in
  // the text as in the comments part. It is made from both texts as they stood before anything was
  // written.
  const withSmallIds = createSmallIds(
    [mainText ?? "", commentsText ?? ""],
    document.package.document.comments,
  );

  const saving = { document, archive, relationships };
  // Has to run before `edit` is used: the map it returns leads from the ids in the model to those
  // of the headers and footers just written.
  const newIds = await serializeHeadersFootersToZip(saving, withSmallIds);
  const withoutLostNotes = replaceLostNotes(document.package);
  const edit = (record: object) => {
    // Records other than header and footer references get small ids first and have lost notes
    // replaced after that.
    if (!isHeaderFooterReference(record)) return withoutLostNotes(withSmallIds(record));
    const isKnown = ["header", "footer"].some((kind) =>
      isOfKind(relationships.get(record.rId), kind),
    );
    // A section that came from another book names headers that are not here.
    const rId = newIds.get(record.rId) ?? (isKnown ? record.rId : "");
    // A reference whose id stays is handed back as the same object, and one whose id changes as a
    // copy, so the document keeps its own. With "rId3" mapped to "rId9" the copy says "rId9"; an
    // unmapped "rId3" stays if the package has a header or footer under it.
    return rId === record.rId ? record : { ...record, rId };
  };
  const pieces = await writeMainPart(saving, mainText, edit);
  const { comments } = document.package.document;
  // Unchanged comments are still written when the package has no comments part, as the text would
  // otherwise refer to nothing.
  const isChanged = comments && (commentsText === undefined || !isAsRead(comments));
  const edited = isChanged ? replaceRecords(comments, withSmallIds) : undefined;
  // Ranges of deleted comments go first, then replies are placed. With unchanged comments `edited`
  // is undefined and no reply is added.
  const written = withReplies(withoutDeletedComments(pieces, document, commentsText), edited);
  // A main part that comes out exactly as it was is not written again, so its entry in the archive
  // is left alone.
  if (!isJoined(written, mainText)) archive.write(mainPart, ...(await encodeText(written)));
  if (edited) await serializeCommentsToZip(saving, edited);
  await writeNumbering(saving);
  await writeStyles(saving);
  await writeNotes(saving);
  // Anything that adds a main-part relationship has to come before this.
  relationships.save();

  // A damaged part stays as it is: the book does not need it.
  const properties = await archive.read(CORE_PROPERTIES).catch(() => undefined);
  // Without the part there is nothing to update, and none is created. `modifiedBy` is passed on
  // only here, so it is ignored when the date is not updated.
  if (updateModifiedDate && properties !== undefined) {
    const options = { updateModifiedDate, modifiedBy };
    archive.write(CORE_PROPERTIES, updateCoreProperties(properties, options));
  }
  return archive.toBlob(compressionLevel);
}

const COMMENTS = "word/comments.xml";
const NUMBERING = "word/numbering.xml";
const STYLES = "word/styles.xml";
const CORE_PROPERTIES = "docProps/core.xml";

async function writeMainPart(
  { document, archive, relationships }: Saving,
  text: string | undefined,
  edit: EditRecord,
): Promise<readonly string[]> {
  const { source, package: parts } = document;
  const { theme, media, document: body } = parts;
  const references = { archive, relationships, media, source, edit };
  const content = await withReferences(body.content, references);
  const { finalSectionProperties: last } = body;
  // An untouched last section goes on as the same object, which `writeSection` recognises as read
  // and copies from the text. Running it through `edit` is left to sections that were changed, or
  // that have no source to be copied from.
  const isUntouched = source && last && isAsRead(last);
  const section = isUntouched ? last : replaceRecords(last, edit);
  // Rewriting needs both the text and the positions in it that `source` holds. If either is
  // missing, the whole document is serialized into a single piece.
  if (source && text !== undefined) {
    return rewritePart({ text, source, theme, blocks: content, section });
  }
  // The edited content goes into copies of the outer objects, since the caller's document must not
  // change.
  const written = { ...body, content, finalSectionProperties: section };
  const whole = { ...document, package: { ...parts, document: written } };
  return [serializeDocument(whole, new SourceTexts())];
}

/** Text that nobody touched may still have the ranges of comments that are gone. */
function withoutDeletedComments(
  pieces: readonly string[],
  { package: parts }: Document,
  commentsText: string | undefined,
): readonly string[] {
  const { comments } = parts.document;
  // If the comments are as they were read, none can have been deleted, and parsing the part is
  // spared.
  if (!comments || isAsRead(comments)) return pieces;
  const present = new Set(comments.map(({ id }) => id));
  const isDeleted = ({ id }: Readonly<{ id: number }>) => !present.has(id);
  // Only ids that the file's own comments part has can count as deleted. With 1, 2 and 3 in the
  // file and 1, 3 and 4 in the model, the set is just 2; the new comment 4 is not affected.
  const deleted = new Set(
    parseComments(commentsText, {})
      .filter(isDeleted)
      .map(({ id }) => id),
  );
  if (deleted.size === 0) return pieces;
  return pieces.map((piece) => withoutComments(piece, ({ id }) => deleted.has(id)));
}

/** Whether the pieces together are the text. */
function isJoined(pieces: readonly string[], text = ""): boolean {
  // Compares piece by piece, which spares joining a whole book into one more string. "ab" and "c"
  // move `at` to 2 and then 3, which matches "abc"; against "abcd" the final length check fails. A
  // missing text counts as empty.
  let at = 0;
  return (
    pieces.every((piece) => {
      const isNext = text.startsWith(piece, at);
      at += piece.length;
      return isNext;
    }) && at === text.length
  );
}

/** Comments that were all deleted leave a part without any. */
async function serializeCommentsToZip(
  { archive, relationships }: Saving,
  comments: readonly Comment[],
) {
  // Both texts are read before either part is written, because `tieThreads` needs them as they
  // were and the last check compares against the old threads.
  const [commentsXml, threadsXml] = [await archive.read(COMMENTS), await archive.read(THREADS)];
  const written =
    commentsXml === undefined
      ? serializeComments(comments)
      : rewriteComments(commentsXml, comments);
  if (!written) return;
  const tied = tieThreads(comments, written, { commentsXml, threadsXml });
  await writeOnlyPart("comments", tied.commentsXml, archive, relationships);
  // The threads part is left alone when it would stay the same or there is nothing to put in it.
  if (tied.threadsXml === threadsXml || !tied.threadsXml) return;
  await writeOnlyPart("commentsExtended", tied.threadsXml, archive, relationships);
}

async function writeNumbering({ document, archive, relationships }: Saving) {
  const { numbering } = document.package;
  const text = await archive.read(NUMBERING);
  // Numbering without any `nums` is not written. Unchanged numbering is skipped only if the
  // package has the part; otherwise it is written whole, so that lists in the text find their
  // definitions.
  if (numbering.nums.length === 0 || (text !== undefined && isAsRead(numbering))) return;
  const written =
    text === undefined ? serializeNumberingPart(numbering) : addNumbering(text, numbering);
  await writeOnlyPart("numbering", written, archive, relationships);
}

async function writeStyles({ document, archive, relationships }: Saving) {
  const { styles } = document.package;
  if (!styles || isAsRead(styles)) return;
  const text = await archive.read(STYLES);
  const original = new SourceTexts();
  // An existing part is added to rather than serialized anew, which keeps what it already says. If
  // nothing had to be added, the text comes back equal and is not written.
  const written =
    text === undefined ? serializeStylesPart(styles, original) : addStyles(text, styles, original);
  if (written !== text) await writeOnlyPart("styles", written, archive, relationships);
}

async function writeNotes({ document, archive, relationships }: Saving) {
  const { footnotes, endnotes, media, styles } = document.package;
  for (const [name, notes] of [["footnote", footnotes] as const, ["endnote", endnotes] as const]) {
    // Footnotes and endnotes are judged separately, so a change to one kind does not rewrite the
    // other.
    if (!notes || notes.length === 0 || isAsRead(notes)) continue;
    const path = `word/${name}s.xml`;
    // A notes part has relationships of its own: ids inside a note are looked up there and not
    // among those of the main part. `own` therefore serves the content of the notes, while
    // `relationships` ties the part itself to the document.
    const own = await PartRelationships.read(archive, path);
    const part = { archive, relationships: own, media };
    const surroundings = { styles, original: new SourceTexts() };
    const write = async ({ id, content }: Note) =>
      serializeNote({ id, content: await withReferences(content, part) }, name, surroundings);
    // Without a part the notes are added to a newly serialized empty one, so both cases take the
    // same path.
    const text = (await archive.read(path)) ?? serializeNotesPart([], name, surroundings);
    const written = await addNotes(text, notes, write);
    if (written !== text) await writeOnlyPart(`${name}s`, written, archive, relationships);
    // Saved only after `addNotes`, because writing the content of a note may add references to
    // `own`.
    own.save();
  }
}
