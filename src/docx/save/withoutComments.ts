import type { CommentRangeMarker } from "../../model/paragraph";
import { type FoundElement, findElements } from "../../model/read/findElements";
import { replaceStretches } from "./replaceStretches";

/**
 * The text without the ends of ranges that are lost. The mark that shows where a comment is goes with
 * the end of its range, and the run around the mark too when that holds nothing else.
 */
export function withoutComments(
  text: string,
  isLost: (marker: CommentRangeMarker) => boolean,
): string {
  if (!text.includes("<w:comment")) return text;
  const lost = findElements(text, COMMENT_PARTS).filter((element) => {
    const type = TYPES.get(element.name);
    return type && isLost({ type, id: idOf(element) });
  });
  return replaceStretches(
    text,
    lost.map((element) => {
      const { start, end } = runOfMark(element) ?? element;
      return { start, end, xml: "" };
    }),
  );
}

/** The ids of the comments whose marks stand in a text. */
export const findMarked = (text: string): number[] =>
  findElements(text, /w:commentReference/).map(idOf);

export const idOf = ({ attributes }: FoundElement) => Number(attributes.get("w:id"));

const COMMENT_PARTS = /w:(?:r|rPr|comment(?:Reference|RangeStart|RangeEnd))/;
const TYPES = new Map<string, CommentRangeMarker["type"]>([
  ["w:commentRangeStart", "commentRangeStart"],
  ["w:commentRangeEnd", "commentRangeEnd"],
  ["w:commentReference", "commentRangeEnd"],
]);

/** The run that holds a mark and nothing else but its properties. */
function runOfMark({ parent: run, start, end }: FoundElement): FoundElement | undefined {
  if (run?.name !== "w:r") return undefined;
  const properties = run.children.find(({ name }) => name === "w:rPr");
  const isAlone = start === (properties?.end ?? run.contentStart) && end === run.contentEnd;
  return isAlone ? run : undefined;
}
