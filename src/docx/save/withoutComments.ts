import type { CommentRangeMarker } from "../../model/paragraph";

/**
 * The text without the ends of ranges that are lost. The mark that shows where a comment is goes with
 * the end of its range, and the run around the mark too when that holds nothing else.
 */
export function withoutComments(
  text: string,
  isLost: (marker: CommentRangeMarker) => boolean,
): string {
  if (!text.includes("<w:comment")) return text;
  return text.replace(COMMENT_PARTS, (found) => {
    const type = found.startsWith("<w:commentRangeStart") ? "commentRangeStart" : "commentRangeEnd";
    // The properties of a run may have ids too, and stand before the mark.
    const [, id] = /.*\sw:id="(.*?)"/s.exec(found) ?? [];
    return isLost({ type, id: Number(id) }) ? "" : found;
  });
}

/** The ids of the comments whose marks stand in a text. */
export const findMarked = (text: string) =>
  [...text.matchAll(/<w:commentReference\s[^>]*?w:id="(.*?)"/g)].map(([, id = ""]) => id);

const COMMENT_PART = "<w:comment(?:Reference|RangeStart|RangeEnd)\\s[^>]*?(?:/>|></w:comment\\w+>)";
const RUN_PROPERTIES = "<w:rPr>(?:(?!</?w:r>).)*</w:rPr>";
const COMMENT_PARTS = new RegExp(
  `<w:r(?:\\s[^>]*)?>(?:${RUN_PROPERTIES})?${COMMENT_PART}</w:r>|${COMMENT_PART}`,
  "gs",
);
