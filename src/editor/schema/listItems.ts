import type { ParagraphAttrs } from "./nodeAttrs";

/** The numbering instances of the lists that the editor makes. */
export const BULLET_LIST = 1;
export const NUMBERED_LIST = 2;

/** Number 0 takes a paragraph out of the list of its style. */
export const isListItem = (attrs: ParagraphAttrs | null): attrs is ParagraphAttrs =>
  Boolean(attrs?.numPr?.numId);

export const OUT_OF_LIST = {
  numPr: null,
  listIsBullet: null,
  listNumFmt: null,
  listMarker: null,
} as const satisfies Partial<ParagraphAttrs>;

/**
 * For an item at a new place or level. What the file said of its marker no longer holds; the list's
 * definition does.
 */
export const renewedMarker = ({ listMarker }: ParagraphAttrs): Partial<ParagraphAttrs> =>
  listMarker === null ? {} : { listMarker: null, listIsBullet: null, listNumFmt: null };
