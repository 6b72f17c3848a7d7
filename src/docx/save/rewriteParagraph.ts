import type { Paragraph } from "../../model/paragraph";
import type { XmlElement } from "../../model/read/xml";
import { recordAsRead } from "../../model/source";
import { startTagAlone } from "../write/elementParts";
import { serializePropertiesOf, startOfParagraph } from "../write/serializeParagraph";
import { type FileParagraph, type Leaf, markedComment } from "./FileParagraph";
import { type FramedPart, frameParts } from "./frameParts";
import { type Frame, NestedText } from "./NestedText";
import { partsOfParagraph } from "./partsOfParagraph";
import type { SourceTexts } from "./sourceTexts";

/**
 * Writes a paragraph whose content was read, as far as it is not new, in the paragraphs `sources`. All
 * that is left of them is written as it stands there.
 */
export function rewriteParagraph(
  paragraph: Paragraph,
  sources: readonly FileParagraph[],
  texts: SourceTexts,
): string {
  const before = recordAsRead(paragraph);
  const place = sources.find(({ record }) => record === before);
  // A piece or a copy of a paragraph leaves to that what must not double.
  const replaced = place ? sources : [];
  const parts = frameParts(partsOfParagraph(paragraph, sources, replaced, texts), sources, texts);
  const isInUse = (source: FileParagraph) =>
    source === place || parts.some(({ leaf }) => leaf?.paragraph === source);
  const lostComments = findLostComments(paragraph, replaced);
  const content = writeParts(parts, replaced.filter(isInUse), lostComments);
  const start = startOfParagraph(paragraph);
  const present = serializePropertiesOf(paragraph);
  if (!place) return `${start}>${texts.edit("w:pPr", "", "", present)}${content}</w:p>`;

  const { root, text } = place;
  const inFile = place.propertiesOf(root);
  const properties = texts.edit(
    "w:pPr",
    inFile ? place.textOf(inFile) : "",
    serializePropertiesOf(before, paragraph),
    present,
  );
  const tag = texts.edit(
    root.name,
    startTagAlone(text, root),
    `${startOfParagraph(before)}/>`,
    `${start}/>`,
  );
  const { open, close } = place.frameOf(root, { tag, properties });
  return open + content + close;
}

/** The mark of a comment comes and goes with the end of its range. */
function findLostComments(
  paragraph: Paragraph,
  replaced: readonly FileParagraph[],
): ReadonlySet<number | undefined> {
  const endsIn = ({ content }: Paragraph) =>
    content.flatMap((item) => (item.type === "commentRangeEnd" ? item.id : []));
  const present = new Set(endsIn(paragraph));
  return new Set(replaced.flatMap(({ record }) => endsIn(record)).filter((id) => !present.has(id)));
}

/** The parts, and between them what else stands in the `replaced` paragraphs, unknown to the model. */
function writeParts(
  parts: readonly FramedPart[],
  replaced: readonly FileParagraph[],
  lostComments: ReadonlySet<number | undefined>,
): string {
  const text = new NestedText();
  const contents = parts.filter(({ kind }) => kind !== "marker");
  const inUse = new Set(contents.flatMap(({ frames }) => frames.map(({ owner }) => owner)));
  const present = new Set(parts.flatMap(({ leaf }) => leaf?.around ?? []));
  const leaves = replaced.flatMap((paragraph) => paragraph.leaves);
  const places = new Map(leaves.map((leaf, place) => [leaf, place]));

  /** Markers, and what is not known, hold no element open that has lost all else. */
  const writeLight = (written: string, leaf: Leaf | undefined, behind: readonly Frame[]) => {
    const still = leaf?.around.filter((one) => !leaf.paragraph.filled.has(one) || inUse.has(one));
    text.write(written, framesBetween(text.frames, behind, still ?? [], leaf?.paragraph));
  };
  let next = 0;
  const writeUpTo = (end: number, behind: readonly Frame[]) => {
    for (; next < end; next++) {
      const leaf = leaves[next]!;
      const { paragraph, element, around } = leaf;
      const { known, filled } = paragraph;
      if (known.has(leaf) || around.some((one) => filled.has(one) && !present.has(one))) continue;
      if (lostComments.has(markedComment(leaf))) continue;
      const isSpace = !element && around.length > 0;
      if (isSpace && text.frames.at(-1)?.owner !== around.at(-1)) continue;
      writeLight(paragraph.textOf(leaf), leaf, behind);
    }
  };
  // The elements behind a marker are those of the next content.
  const framesFrom: (readonly Frame[])[] = [];
  for (const { kind, frames } of parts.toReversed()) {
    framesFrom.push(kind === "marker" ? (framesFrom.at(-1) ?? []) : frames);
  }
  framesFrom.reverse();
  for (const [index, { written, kind, frames, leaf }] of parts.entries()) {
    const behind = framesFrom[index] ?? [];
    if (leaf) writeUpTo(places.get(leaf) ?? 0, behind);
    if (kind === "marker") writeLight(written, leaf, behind);
    else text.write(written, frames);
  }
  writeUpTo(leaves.length, []);
  return text.end();
}

/** Where something stands that was in `elements`: in these, and in what is around both its neighbours. */
function framesBetween(
  before: readonly Frame[],
  behind: readonly Frame[],
  elements: readonly XmlElement[],
  paragraph: FileParagraph | undefined,
): readonly Frame[] {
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
