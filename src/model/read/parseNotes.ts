/*
 * Reads the footnotes and endnotes parts into notes whose paragraphs already carry their list
 * markers. Both kinds share parseNotes and differ only in the element name and the type that is
 * added. The separate parsers return the special notes as well; parseNotesContent filters them out
 * afterwards.
 */
import type { DocxPackage, Endnote, Footnote } from "../document";
import { computeListMarker, createListCounters, type ListCounters } from "../listMarkers";
import { parseParagraph } from "./parseParagraph";
import type { ReadingContext } from "./readingContext";
import { integerAttribute, oneOf, textAttribute } from "./readProperties";
import { findChild, findChildren, parseXml, type XmlElement } from "./xml";

/** The notes that the author wrote, without the separators that stand among them in the file. */
export const parseNotesContent = (
  texts: Readonly<{ footnotesXml?: string; endnotesXml?: string }>,
  context: ReadingContext,
): Required<Pick<DocxPackage, "footnotes" | "endnotes">> => ({
  footnotes: parseFootnotes(texts.footnotesXml, context).filter(isNormal),
  endnotes: parseEndnotes(texts.endnotesXml, context).filter(isNormal),
});

const isNormal = (note: Footnote | Endnote) => note.noteType === "normal";

/** Throws on malformed text, as `parseEndnotes` does. */
export const parseFootnotes = (
  footnotesXml: string | undefined,
  context: ReadingContext,
): Footnote[] =>
  parseNotes(footnotesXml, "footnote", context).map((note) => ({ type: "footnote", ...note }));

export const parseEndnotes = (
  endnotesXml: string | undefined,
  context: ReadingContext,
): Endnote[] =>
  parseNotes(endnotesXml, "endnote", context).map((note) => ({ type: "endnote", ...note }));

type Note = Omit<Footnote, "type">;

function parseNotes(text: string | undefined, name: string, context: ReadingContext): Note[] {
  // The root is named after its notes, as "footnotes" is after "footnote". Without text there is
  // no root and the list is empty.
  const root = text ? findChild(parseXml(text), `${name}s`) : undefined;
  // One set of counters serves the whole part, so the notes must be read in file order; footnotes
  // and endnotes count apart.
  const counters = createListCounters();
  return findChildren(root, name).map((note) => parseNote(note, context, counters));
}

const parseSpecialType = oneOf("separator", "continuationSeparator", "continuationNotice");

/** Notes are shown as text: the model takes their paragraphs, without pictures. */
function parseNote(note: XmlElement, context: ReadingContext, counters: ListCounters): Note {
  // Clearing the media in a copy leaves the caller's context able to load pictures.
  const textContext = { ...context, media: undefined };
  // A missing or unknown type counts as "normal", so such a note passes the filter; a missing id
  // becomes 0.
  return {
    id: integerAttribute(note, "id") ?? 0,
    noteType: parseSpecialType(textAttribute(note, "type")) ?? "normal",
    content: findChildren(note, "p").map((paragraph) =>
      computeListMarker(parseParagraph(paragraph, textContext), context.numbering, counters),
    ),
  };
}
