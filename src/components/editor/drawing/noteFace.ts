import type { MapNote } from "../graph/mapNote";
import { BOOK_FONT, type MeasureText, shortenText, UI_FONT, wrapText } from "./noteText";

/** What is written on a resting note, in lines that fit. */
export interface NoteFace {
  title: string[];
  preview: string;
}

const TITLE_SIZE = 13;
const TITLE_LINES = 2;
const MARGIN = 8;

export const TITLE_FONT = `600 ${TITLE_SIZE}px ${BOOK_FONT}`;
export const PREVIEW_FONT = `400 10px ${UI_FONT}`;

/** `width` is the note's, in the units in which the texts are written. */
export function createNoteFace(
  note: MapNote,
  traits: readonly string[],
  width: number,
  measure: MeasureText,
): NoteFace {
  const room = width - 2 * MARGIN;
  const widthOfTitle = (text: string) => measure(text, TITLE_FONT);
  return {
    title: wrapText(note.name, room, TITLE_LINES, widthOfTitle).map((line) =>
      shortenText(line, room, widthOfTitle),
    ),
    preview: shortenText(traits.slice(0, 2).join(", ") || note.type, room, (text) =>
      measure(text, PREVIEW_FONT),
    ),
  };
}
