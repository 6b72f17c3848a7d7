import { needsPreserving } from "../write/serializeRunContent";

/** An element around a text: its start, with its properties, and its end. */
export type Frame = Readonly<{
  open: string;
  close: string;
  /** The element in the file, or whatever else tells it from others that begin alike. */
  owner: object;
  /** What it is in the model. */
  kind?: "control" | "link" | "change" | "run";
  /** What stood in a text element; "" in a new one. */
  characters?: string;
}>;

/** What to write, and the elements to write it in, the outermost first. */
export type FramedText = Readonly<{ written: string; frames: readonly Frame[] }>;

/** The texts in their elements. What two neighbours share stays open between them. */
export function joinFramed(texts: readonly FramedText[]): string {
  const pieces: string[] = [];
  const open: { frame: Frame; place: number }[] = [];
  const closeTo = (depth: number) => {
    for (const { frame, place } of open.splice(depth).reverse()) {
      const { characters } = frame;
      const written = characters === undefined ? "" : pieces.slice(place + 1).join("");
      if (written !== characters && needsPreserving(written)) {
        pieces[place] = frame.open.replace(SPACE_ATTRIBUTE, PRESERVE);
      }
      pieces.push(frame.close);
    }
  };
  for (const { written, frames } of texts) {
    const isOpen = (frame: Frame, depth: number) => {
      const other = open[depth]?.frame;
      return other?.owner === frame.owner && other.open === frame.open;
    };
    const firstNew = frames.findIndex((frame, depth) => !isOpen(frame, depth));
    closeTo(firstNew < 0 ? frames.length : firstNew);
    for (const frame of frames.slice(open.length)) {
      open.push({ frame, place: pieces.push(frame.open) - 1 });
    }
    pieces.push(written);
  }
  closeTo(0);
  return pieces.join("");
}

/** Where a start tag says what becomes of white space or, if it does not, could say so. */
const SPACE_ATTRIBUTE = /\sxml:space\s*=\s*(?:"[^"]*"|'[^']*')|(?=>$)/;
const PRESERVE = ' xml:space="preserve"';
