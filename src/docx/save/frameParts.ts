import type { Run } from "../../model/paragraph";
import type { XmlElement } from "../../model/read/xml";
import { recordAsRead } from "../../model/source";
import type { Strand } from "../../model/strands";
import { changeTags, linkTags, toDeletedText, toPlainText } from "../write/serializeParagraph";
import { serializeRunProperties } from "../write/serializeTextFormatting";
import { elementsAround, type FileParagraph, isMarker, isText, type Place } from "./FileParagraph";
import type { Frame, FramedText } from "./fillFrames";
import type { Part } from "./partsOfParagraph";
import type { SourceTexts } from "./sourceTexts";

/** The records around a strand, in the order in which the format wants their elements. */
const HOLDERS = ["control", "link", "change", "run"] as const;
type HolderKind = (typeof HOLDERS)[number];
type Holder = NonNullable<Strand[HolderKind]>;

/**
 * Finds the elements for each part: those that were around it in the file, as far as the author has not
 * taken it out of them, and new ones for what is around it since.
 */
export function frameParts(
  parts: readonly Part[],
  sources: readonly FileParagraph[],
  texts: SourceTexts,
): FramedText[] {
  const framed = parts.map((part, index) => {
    if (isMarker(part.strand.thing)) return undefined;
    // What is new goes into the elements whose records it shares with its neighbour.
    return framePart(part, part.place ?? findNeighbour(parts, index)?.place, sources, texts);
  });
  const inUse = new Set(framed.flatMap((part) => part?.frames.map(({ owner }) => owner) ?? []));
  return parts.map(({ written, place }, index) => {
    if (framed[index]) return framed[index];
    if (place) return { written, place, frames: framesOfMarker(place, inUse) };
    const before = framed.findLast((part, at) => at < index && part)?.frames ?? [];
    const behind = framed.find((part, at) => at > index && part)?.frames ?? [];
    const end = before.findIndex(
      ({ kind, owner }, depth) => kind === "run" || owner !== behind[depth]?.owner,
    );
    return { written, frames: before.slice(0, end < 0 ? undefined : end) };
  });
}

/** The elements that were around a marker and still hold text; a comment's mark needs its run. */
const framesOfMarker = ({ paragraph, element }: Place, inUse: ReadonlySet<object>): Frame[] =>
  elementsAround(element)
    .filter((one) => inUse.has(one) || one.localName === "r")
    .map((one) => paragraph.frameOf(one));

function framePart(
  { strand, written, place: own }: Part,
  place: Place | undefined,
  sources: readonly FileParagraph[],
  texts: SourceTexts,
): FramedText {
  const frames = place ? framesInFile(strand, place, texts) : [];
  for (const [depth, kind] of HOLDERS.entries()) {
    const holder = strand[kind];
    if (!holder || frames.some((frame) => frame.kind === kind)) continue;
    const outer = frames.findLastIndex(
      (frame) => frame.kind && HOLDERS.indexOf(frame.kind) < depth,
    );
    frames.splice(outer + 1, 0, { ...newFrame(holder, sources, texts), kind });
  }
  const isCharacters = strand.thing.type === "text";
  if (isCharacters && frames.at(-1)?.characters === undefined) {
    frames.push({ open: "<w:t>", close: "</w:t>", characters: "", owner: strand });
  }
  if (own && isDeleted(strand) === isDeleted(own.before)) return { written, frames, place: own };
  const rename = isDeleted(strand) ? toDeletedText : toPlainText;
  return {
    written: isCharacters ? written : rename(written),
    frames: frames.map((frame) =>
      frame.characters === undefined
        ? frame
        : { ...frame, open: rename(frame.open), close: rename(frame.close) },
    ),
    place: own,
  };
}

const isDeleted = ({ change }: Strand) =>
  change?.type === "deletion" || change?.type === "moveFrom";

/** The nearest part that was read and shares most records; undefined when none shares any. */
function findNeighbour(parts: readonly Part[], index: number): Part | undefined {
  const strand = parts[index]?.strand;
  const countShared = (part: Part | undefined) =>
    HOLDERS.filter((kind) => part?.strand[kind] && part.strand[kind] === strand?.[kind]).length;
  const isInFile = (part: Part) => part.place && !isMarker(part.strand.thing);
  const before = parts.findLast((part, at) => at < index && isInFile(part));
  const behind = parts.find((part, at) => at > index && isInFile(part));
  const nearest = countShared(behind) > countShared(before) ? behind : before;
  return countShared(nearest) > 0 ? nearest : undefined;
}

/** The elements around a place in the file, but for those whose records are no longer around `strand`. */
function framesInFile(
  strand: Strand,
  { paragraph, element, before }: Place,
  texts: SourceTexts,
): Frame[] {
  const around = elementsAround(element);
  const isInside = strand.thing.type === "text" && isText(element);
  return (isInside ? [...around, element] : around).flatMap((one): Frame | readonly Frame[] => {
    const kind = HOLDER_KINDS.get(one.localName);
    const old = kind && before[kind];
    if (!kind || !old) return paragraph.frameOf(one);
    const holder = strand[kind];
    if (!holder || recordAsRead<Holder>(holder) !== old || !leadsThere(holder, old)) return [];
    const edited =
      holder.type === "run" ? editProperties(holder, paragraph, one, texts) : undefined;
    return { ...paragraph.frameOf(one, edited), kind };
  });
}

/** Whether a link still has the target that it had; nothing else has any. */
const leadsThere = (holder: Holder, old: Holder) =>
  holder.type !== "hyperlink" ||
  old.type !== "hyperlink" ||
  linkTags(holder)[0] === linkTags(old)[0];

const HOLDER_KINDS = new Map<string, HolderKind>(
  Object.entries({
    r: "run",
    hyperlink: "link",
    ins: "change",
    del: "change",
    moveFrom: "change",
    moveTo: "change",
    sdt: "control",
    sdtContent: "control",
    fldSimple: "control",
  } as const),
);

/** The properties of a run, with all that the file says of it beyond what the model knows. */
function editProperties(
  run: Run,
  paragraph: FileParagraph | undefined,
  element: XmlElement | undefined,
  texts: SourceTexts,
): string {
  const inFile = element && paragraph?.propertiesOf(element);
  return texts.edit(
    "w:rPr",
    inFile && paragraph ? paragraph.textOf(inFile) : "",
    element ? serializeRunProperties(recordAsRead(run)) : "",
    serializeRunProperties(run),
  );
}

function newFrame(holder: Holder, sources: readonly FileParagraph[], texts: SourceTexts): Frame {
  const frame = ([open, close]: readonly [string, string]) => ({ open, close, owner: holder });
  if (holder.type === "hyperlink") return frame(linkTags(holder));
  if ("info" in holder) return frame(changeTags(holder));
  if (holder.type !== "run") throw new Error(`A new ${holder.type} is written whole.`);
  const old = recordAsRead(holder);
  const paragraph = sources.find((source) => source.knows(old));
  const properties = editProperties(holder, paragraph, paragraph?.elementOf(old), texts);
  return frame([`<w:r>${properties}`, "</w:r>"]);
}
