import type { Run } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import type { Strand } from "../../model/strands";
import { changeTags, linkTags, toDeletedText, toPlainText } from "../write/serializeParagraph";
import { serializeRunProperties } from "../write/serializeTextFormatting";
import type { Part } from "./fillFrames";
import type { Frame } from "./leavesIn";
import { isMarker, type StrandInFile } from "./paragraphInFile";
import type { Sources, StrandPart } from "./partsOfParagraph";

/** The records around a strand, in the order in which the format wants their elements. */
const HOLDERS = ["control", "link", "change", "run"] as const;
type Holder = NonNullable<Strand[(typeof HOLDERS)[number]]>;

/**
 * Finds the elements for each part: those that were around it in the file, as far as the author has not
 * taken it out of them, and new ones for what is around it since.
 */
export const frameParts = (parts: readonly StrandPart[], sources: Sources): Part[] =>
  parts.map((part, index) =>
    isMarker(part.strand.thing)
      ? { ...part.leaf, written: part.written }
      : framePart(part, part.leaf ?? findLeafBeside(parts, index), sources),
  );

/** Where a neighbour was read that shares a record with a new part: both can share its element. */
function findLeafBeside(parts: readonly StrandPart[], index: number) {
  const isInFile = ({ leaf, strand }: StrandPart) => leaf && !isMarker(strand.thing);
  const before = parts.findLast((part, at) => at < index && isInFile(part));
  const behind = parts.find((part, at) => at > index && isInFile(part));
  const { strand } = parts[index] ?? {};
  const isBeside = (part: StrandPart | undefined) =>
    HOLDERS.some((kind) => strand?.[kind] && strand[kind] === part?.strand[kind]);
  return [before, behind].find(isBeside)?.leaf;
}

function framePart(part: StrandPart, leaf: StrandInFile | undefined, sources: Sources): Part {
  const { written, strand } = part;
  const frames = leaf ? framesInFile(leaf, strand, sources) : [];
  for (const [depth, kind] of HOLDERS.entries()) {
    const holder = strand[kind];
    if (!holder || frames.some((frame) => frame.kind === kind)) continue;
    const outer = HOLDERS.slice(0, depth);
    const place = frames.findLastIndex((frame) => outer.some((one) => one === frame.kind)) + 1;
    frames.splice(place, 0, { ...newFrame(holder, sources), owner: holder, kind });
  }
  const isText = strand.thing.type === "text";
  if (isText && frames.at(-1)?.kind !== "text") {
    frames.push({ tag: "<w:t>", properties: "", close: "</w:t>", owner: strand, kind: "text" });
  }
  if (part.leaf && isDeleted(strand) === isDeleted(part.leaf.strand))
    return { ...leaf, written, frames };
  const rename = isDeleted(strand) ? toDeletedText : toPlainText;
  return {
    ...leaf,
    written: isText ? written : rename(written),
    frames: frames.map((frame) =>
      frame.kind === "text"
        ? { ...frame, tag: rename(frame.tag), close: rename(frame.close) }
        : frame,
    ),
  };
}

const isDeleted = ({ change }: Strand) =>
  change?.type === "deletion" || change?.type === "moveFrom";

/** The elements around a leaf, but for those whose records are no longer around `strand`. */
const framesInFile = (leaf: StrandInFile, strand: Strand, { texts }: Sources): Frame[] =>
  leaf.around.flatMap((frame) => {
    const { kind } = frame;
    if (kind === "text") return strand.thing.type === "text" ? frame : [];
    const old = kind && leaf.strand[kind];
    if (!old) return frame;
    const holder = strand[kind];
    if (!holder || recordAsRead<Holder>(holder) !== old || !leadsThere(holder, old)) return [];
    return holder.type === "run"
      ? { ...frame, properties: editProperties(holder, frame, texts) }
      : frame;
  });

/** Whether a link still has the target that it had; nothing else has any. */
const leadsThere = (holder: Holder, old: Holder) =>
  holder.type !== "hyperlink" ||
  old.type !== "hyperlink" ||
  linkTags(holder)[0] === linkTags(old)[0];

function newFrame(holder: Holder, { paragraphs, texts }: Sources) {
  const frame = ([tag, close]: readonly [string, string]) => ({ tag, properties: "", close });
  if (holder.type === "hyperlink") return frame(linkTags(holder));
  if ("info" in holder) return frame(changeTags(holder));
  if (holder.type !== "run") throw new Error(`A new ${holder.type} is written whole.`);
  const [inFile] = paragraphs.flatMap(({ leaves }) =>
    recordAsRead(holder).content.flatMap((thing) => leaves.get(thing) ?? []),
  );
  const before = inFile?.around.find(({ kind }) => kind === "run");
  return { tag: "<w:r>", properties: editProperties(holder, before, texts), close: "</w:r>" };
}

/** The properties of a run, with all that the file says of it beyond what the model knows. */
const editProperties = (run: Run, inFile: Frame | undefined, texts: Sources["texts"]): string =>
  texts.edit(
    "w:rPr",
    inFile?.properties ?? "",
    inFile ? serializeRunProperties(recordAsRead(run)) : "",
    serializeRunProperties(run),
  );
