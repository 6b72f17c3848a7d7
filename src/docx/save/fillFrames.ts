import { getChildElements, type XmlElement } from "../../model/read/xml";
import { groupBy } from "../../model/strands";
import { needsPreserving } from "../write/serializeRunContent";
import type { FileParagraph, Place } from "./FileParagraph";
import { placePieces, type TextPiece } from "./placePieces";

/** An element around a text: its start, with its properties, and its end. */
export type Frame = Readonly<{
  open: string;
  close: string;
  /** The element in the file, or whatever else tells it from others that begin alike. */
  owner: object;
  /** Where an element of the file is, and from where on it has its content. */
  inFile?: Readonly<{ paragraph: FileParagraph; element: XmlElement; from: number }>;
  /** What it is in the model. */
  kind?: "control" | "link" | "change" | "run";
  /** What stood in a text element; "" in a new one. */
  characters?: string;
}>;

/** What to write, and the elements to write it in, the outermost first. */
export type FramedText = Readonly<{
  written: string;
  frames: readonly Frame[];
  place?: Place | undefined;
}>;

/**
 * The texts in their elements; neighbours stand together in what they share. With `keepsRest` all else that
 * is in the elements of the file, unknown to the model, stays where it is.
 */
export function fillFrames(texts: readonly FramedText[], keepsRest: boolean): string {
  const lastIn = new Map<object, FramedText>();
  for (const text of texts) for (const { owner } of text.frames) lastIn.set(owner, text);
  /** Elements may be cut in several: what has been written of each. */
  const writtenUpTo = new Map<object, number>();

  const fill = (frame: Frame, pieces: readonly TextPiece[], isLast: boolean): string => {
    const { open, close, owner, characters, inFile } = frame;
    if (characters !== undefined || !inFile || !keepsRest) {
      const content = pieces.map(({ text }) => text).join("");
      const isNew = characters !== undefined && characters !== content;
      const start =
        isNew && needsPreserving(content) ? open.replace(SPACE_ATTRIBUTE, PRESERVE) : open;
      return start + content + close;
    }
    const { paragraph, element, from } = inFile;
    const contentStart = writtenUpTo.get(owner) ?? from;
    const lastPlace = pieces.findLast(({ place }) => place)?.place;
    const contentEnd = isLast ? element.contentEnd : Math.max(contentStart, lastPlace?.end ?? 0);
    writtenUpTo.set(owner, contentEnd);
    const children = getChildElements(element).filter(
      ({ start, end }) => contentStart <= start && end <= contentEnd,
    );
    const gone = new Set(children.filter((child) => paragraph.known.has(child)));
    const stretch = { contentStart, contentEnd, content: children };
    return [open, ...placePieces(paragraph.text, stretch, pieces, gone), close].join("");
  };
  const write = (some: readonly FramedText[], depth: number): TextPiece[] =>
    groupBy(some, ({ frames }) => frames[depth], isSame).flatMap(([frame, group]) => {
      if (!frame)
        return group.map(({ written, place }) => ({ text: written, place: place?.element }));
      const isLast = lastIn.get(frame.owner) === group.at(-1);
      const text = fill(frame, write(group, depth + 1), isLast);
      return { text, place: frame.inFile?.element };
    });
  return write(texts, 0)
    .map(({ text }) => text)
    .join("");
}

const isSame = (a: Frame | undefined, b: Frame | undefined) =>
  a?.owner === b?.owner && a?.open === b?.open;

/** Where a start tag says what becomes of white space or, if it does not, could say so. */
const SPACE_ATTRIBUTE = /\sxml:space\s*=\s*(?:"[^"]*"|'[^']*')|(?=>$)/;
const PRESERVE = ' xml:space="preserve"';
