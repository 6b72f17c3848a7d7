import { type FoundElement, findElements } from "../../model/read/findElements";
import { replaceStretches } from "./replaceStretches";

/**
 * The pieces of a part that was read from `source`. Content controls that were edited no longer say
 * that they hold a placeholder, or what stands elsewhere in the package, such as the book's title:
 * other programs would put that in the place of what the author wrote.
 */
export function freeEditedControls(pieces: readonly string[], source: string): readonly string[] {
  if (!source.includes(":dataBinding") && !source.includes(":showingPlcHdr")) return pieces;
  const text = pieces.join("");
  const asRead = new Set(findTies(source).map((tie) => restOfControl(tie, source)));
  const lost = findTies(text).filter((tie) => !asRead.has(restOfControl(tie, text)));
  return [
    replaceStretches(
      text,
      lost.map(({ start, end }) => ({ start, end, xml: "" })),
    ),
  ];
}

const findTies = (text: string) =>
  findElements(text, /w:sdt|w\d*:(?:dataBinding|showingPlcHdr)/).filter(
    ({ name }) => name !== "w:sdt",
  );

/** From what ties it on. */
const restOfControl = ({ start, end, parent }: FoundElement, text: string) =>
  text.slice(start, parent?.contentEnd ?? end);
