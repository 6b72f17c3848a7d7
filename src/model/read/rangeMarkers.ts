/*
 * Turns the elements that open or close a range into items of a paragraph's content.
 * `parseRangeMarker` picks the record by the element's local name, and the ids all come from
 * `parseId`; nothing here matches a start with its end.
 */
import { definedFields } from "../definedFields";
import type { BookmarkEnd, BookmarkStart, ParagraphContent } from "../paragraph";
import { integerAttribute, textAttribute } from "./readProperties";
import type { XmlElement } from "./xml";

/** The marker that begins or ends a bookmark, a move or a commented range; undefined for other elements. */
export function parseRangeMarker(element: XmlElement): ParagraphContent | undefined {
  switch (element.localName) {
    case "bookmarkStart":
      return parseBookmarkStart(element);
    case "bookmarkEnd":
      return parseBookmarkEnd(element);
    case "moveFromRangeStart":
    case "moveToRangeStart":
      // A missing name becomes "", so the field is a string in either case. The end markers below
      // carry only their id.
      return {
        type: element.localName,
        id: parseId(element),
        name: textAttribute(element, "name") ?? "",
      };
    case "moveFromRangeEnd":
    case "moveToRangeEnd":
    case "commentRangeStart":
    case "commentRangeEnd":
      return { type: element.localName, id: parseId(element) };
    default:
      return undefined;
  }
}

/**
 * Goes by the suffix of the type, so a new kind of paragraph content must not end in "Start" or
 * "End" unless it marks a range.
 */
export const isRangeStart = (item: ParagraphContent) => item.type.endsWith("Start");
export const isRangeEnd = (item: ParagraphContent) => item.type.endsWith("End");

/**
 * The columns get no default, unlike the id, because 0 is itself a column index.
 */
export const parseBookmarkStart = (element: XmlElement): BookmarkStart =>
  definedFields<BookmarkStart>({
    type: "bookmarkStart",
    id: parseId(element),
    name: textAttribute(element, "name") ?? "",
    colFirst: integerAttribute(element, "colFirst"),
    colLast: integerAttribute(element, "colLast"),
  });

export const parseBookmarkEnd = (element: XmlElement): BookmarkEnd => ({
  type: "bookmarkEnd",
  id: parseId(element),
});

/** The id that a marker or reference names; 0 when it names none. */
export const parseId = (element: XmlElement) => integerAttribute(element, "id") ?? 0;
