import type { Hyperlink, Run } from "../../model/paragraph";
import type { XmlElement } from "../../model/read/xml";
import { recordAsRead } from "../../model/source";
import type { Strand } from "../../model/strands";
import { startTagAlone } from "../write/elementParts";
import { changeTags, linkTags, toDeletedText, toPlainText } from "../write/serializeParagraph";
import { serializeRunProperties } from "../write/serializeTextFormatting";
import type { FileParagraph, Leaf } from "./FileParagraph";
import type { Frame } from "./NestedText";
import type { Part } from "./partsOfParagraph";
import type { SourceTexts } from "./sourceTexts";

/** What to write, the elements to write it in and the place in the file where it stands or belongs. */
export type FramedPart = Pick<Part, "written" | "kind" | "leaf"> &
  Readonly<{ frames: readonly Frame[] }>;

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
): FramedPart[] {
  const inFile = parts.map((part) => part.leaf && framesInFile(part, part.leaf, texts));
  return parts.map((part, index): FramedPart => {
    if (part.kind === "marker") return { ...part, frames: [] };
    const { strand, written, kind, before } = part;
    const place = part.leaf ? index : findNeighbour(parts, index);
    const neighbour = parts[place];
    const frames = [...(inFile[place] ?? [])];
    if (neighbour && neighbour !== part) {
      // What is new goes into the elements whose records it shares.
      const isShared = ({ kind }: Frame) => kind && neighbour.strand[kind] === strand[kind];
      frames.splice(frames.findLastIndex(isShared) + 1);
    }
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
    const leaf = neighbour?.leaf;
    if (part.leaf && isDeleted(strand) === isDeleted(before))
      return { written, kind, frames, leaf };
    const rename = isDeleted(strand) ? toDeletedText : toPlainText;
    return {
      written: kind === "text" ? written : rename(written),
      kind,
      frames: frames.map((frame) =>
        frame.characters === undefined
          ? frame
          : { ...frame, open: rename(frame.open), close: rename(frame.close) },
      ),
      leaf,
    };
  });
}

const isDeleted = (strand: Strand | undefined) =>
  strand?.change?.type === "deletion" || strand?.change?.type === "moveFrom";

/** The place of the nearest part that was read and shares most records; -1 when none shares any. */
function findNeighbour(parts: readonly Part[], index: number): number {
  const strand = parts[index]?.strand;
  const shared = (place: number) => {
    const other = parts[place]?.strand;
    return HOLDERS.filter((kind) => other?.[kind] && other[kind] === strand?.[kind]).length;
  };
  const before = parts.findLastIndex(({ leaf }, place) => leaf && place < index);
  const behind = parts.findIndex(({ leaf }, place) => leaf && place > index);
  const nearest = shared(behind) > shared(before) ? behind : before;
  return shared(nearest) > 0 ? nearest : -1;
}

const framesInFile = (
  { strand, before }: Part,
  { paragraph, around }: Leaf,
  texts: SourceTexts,
): Frame[] =>
  around.flatMap((element): Frame | readonly Frame[] => {
    const kind = HOLDER_KINDS.get(element.localName);
    const old = kind && before?.[kind];
    if (!kind || !old) return paragraph.frameOf(element);
    if (kind === "run") {
      if (!strand.run || !before.run) return [];
      const properties = editProperties(strand.run, { paragraph, element, old: before.run }, texts);
      return { ...paragraph.frameOf(element, { properties }), kind };
    }
    const holder = strand[kind];
    if (!holder || recordAsRead<Holder>(holder) !== old) return [];
    if (holder.type !== "hyperlink" || old.type !== "hyperlink") {
      return { ...paragraph.frameOf(element), kind };
    }
    const inFile = startTagAlone(paragraph.text, element);
    const tag = texts.edit(element.name, inFile, linkTag(old), linkTag(holder));
    return { ...paragraph.frameOf(element, { tag }), kind };
  });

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

const linkTag = (link: Hyperlink) => linkTags(link)[0].replace(/>$/, "/>");

type RunInFile = Readonly<{ paragraph: FileParagraph; element: XmlElement; old: Run }>;

/** The properties of a run, with all that the file says of it beyond what the model knows. */
function editProperties(run: Run, inFile: RunInFile | undefined, texts: SourceTexts): string {
  const write = ({ formatting, propertyChanges }: Run) =>
    serializeRunProperties(formatting, propertyChanges);
  const properties = inFile?.paragraph.propertiesOf(inFile.element);
  return texts.edit(
    "w:rPr",
    properties && inFile ? inFile.paragraph.textOf(properties) : "",
    inFile ? write(inFile.old) : "",
    write(run),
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
