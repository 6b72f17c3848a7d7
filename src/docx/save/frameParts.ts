import type { Run } from "../../model/paragraph";
import type { XmlElement } from "../../model/read/xml";
import { recordAsRead } from "../../model/source";
import type { Strand } from "../../model/strands";
import { changeTags, linkTags, toDeletedText, toPlainText } from "../write/serializeParagraph";
import { serializeRunProperties } from "../write/serializeTextFormatting";
import type { FileParagraph, Leaf } from "./FileParagraph";
import type { Frame, FramedText } from "./joinFramed";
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
  const contents = parts.map((part, index) => {
    if (part.kind === "light") return undefined;
    // What is new goes into the elements whose records it shares with its neighbour.
    const place = part.leaf ? part : findNeighbour(parts, index);
    return frameContent(part, place ? framesInFile(part.strand, place, texts) : [], sources, texts);
  });
  const inUse = new Set(contents.flatMap((part) => part?.frames.map(({ owner }) => owner) ?? []));
  let before: readonly Frame[] = [];
  let next = 0;
  return parts.map((part, index) => {
    while (next < parts.length && (next < index || !contents[next])) next++;
    const { written, leaf } = part;
    const behind = contents[next]?.frames ?? [];
    const framed = contents[index] ?? {
      written,
      frames: framesBetween(before, behind, leaf, inUse),
    };
    before = framed.frames;
    return framed;
  });
}

function frameContent(
  { strand, written, kind, leaf, before }: Part,
  inFile: readonly Frame[],
  sources: readonly FileParagraph[],
  texts: SourceTexts,
): FramedText {
  const frames = [...inFile];
  for (const [depth, kind] of HOLDERS.entries()) {
    const holder = strand[kind];
    if (!holder || frames.some((frame) => frame.kind === kind)) continue;
    const outer = frames.findLastIndex(
      (frame) => frame.kind && HOLDERS.indexOf(frame.kind) < depth,
    );
    frames.splice(outer + 1, 0, { ...newFrame(holder, sources, texts), kind });
  }
  if (kind === "text" && frames.at(-1)?.characters === undefined) {
    frames.push({ open: "<w:t>", close: "</w:t>", characters: "", owner: strand });
  }
  if (leaf && isDeleted(strand) === isDeleted(before)) return { written, frames };
  const rename = isDeleted(strand) ? toDeletedText : toPlainText;
  return {
    written: kind === "text" ? written : rename(written),
    frames: frames.map((frame) =>
      frame.characters === undefined
        ? frame
        : { ...frame, open: rename(frame.open), close: rename(frame.close) },
    ),
  };
}

/**
 * Where something light stands: in the elements that were around it, unless these have lost all else, and
 * in what is around both its neighbours.
 */
function framesBetween(
  before: readonly Frame[],
  behind: readonly Frame[],
  leaf: Leaf | undefined,
  inUse: ReadonlySet<object>,
): readonly Frame[] {
  const { around = [], paragraph } = leaf ?? {};
  const elements = around.filter((one) => !paragraph?.filled.has(one) || inUse.has(one));
  const innermost = elements.at(-1);
  for (const frames of [before, behind]) {
    const depth = frames.findIndex(({ owner }) => owner === innermost);
    if (depth >= 0) return frames.slice(0, depth + 1);
  }
  const end = before.findIndex(
    ({ kind, owner }, depth) => !kind || kind === "run" || owner !== behind[depth]?.owner,
  );
  const shared = before.slice(0, end < 0 ? before.length : end);
  const own = elements.filter((element) => !shared.some(({ owner }) => owner === element));
  return [...shared, ...own.flatMap((element) => paragraph?.frameOf(element) ?? [])];
}

const isDeleted = (strand: Strand | undefined) =>
  strand?.change?.type === "deletion" || strand?.change?.type === "moveFrom";

/** The nearest part that was read and shares most records; undefined when none shares any. */
function findNeighbour(parts: readonly Part[], index: number): Part | undefined {
  const strand = parts[index]?.strand;
  const countShared = (part: Part | undefined) =>
    HOLDERS.filter((kind) => part?.strand[kind] && part.strand[kind] === strand?.[kind]).length;
  const isInFile = ({ leaf, kind }: Part) => leaf && kind !== "light";
  const before = parts.findLast((part, place) => place < index && isInFile(part));
  const behind = parts.find((part, place) => place > index && isInFile(part));
  const nearest = countShared(behind) > countShared(before) ? behind : before;
  return countShared(nearest) > 0 ? nearest : undefined;
}

/** The elements around a part in the file, but for those whose records are no longer around `strand`. */
const framesInFile = (strand: Strand, { leaf, before }: Part, texts: SourceTexts): Frame[] =>
  (leaf?.around ?? []).flatMap((element): Frame | readonly Frame[] => {
    const { paragraph } = leaf!;
    const kind = HOLDER_KINDS.get(element.localName);
    const old = kind && before?.[kind];
    if (!kind || !old) return paragraph.frameOf(element);
    const holder = strand[kind];
    if (!holder || recordAsRead<Holder>(holder) !== old || !leadsThere(holder, old)) return [];
    if (holder.type !== "run" || old.type !== "run") return { ...paragraph.frameOf(element), kind };
    const properties = editProperties(holder, { paragraph, element, old }, texts);
    return { ...paragraph.frameOf(element, properties), kind };
  });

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

type RunInFile = Readonly<{ paragraph: FileParagraph; element: XmlElement; old: Run }>;

/** The properties of a run, with all that the file says of it beyond what the model knows. */
function editProperties(run: Run, inFile: RunInFile | undefined, texts: SourceTexts): string {
  const properties = inFile?.paragraph.propertiesOf(inFile.element);
  return texts.edit(
    "w:rPr",
    properties && inFile ? inFile.paragraph.textOf(properties) : "",
    inFile ? serializeRunProperties(inFile.old) : "",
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
  const element = paragraph?.elementOf(old);
  const inFile = paragraph && element && { paragraph, element, old };
  return frame([`<w:r>${editProperties(holder, inFile, texts)}`, "</w:r>"]);
}
