import type { Paragraph } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import { serializePropertiesOf, startOfParagraph } from "../write/serializeParagraph";
import type { FileParagraph } from "./FileParagraph";
import { frameParts } from "./frameParts";
import { joinFramed } from "./joinFramed";
import { type Part, partsOfParagraph } from "./partsOfParagraph";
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
  const known = partsOfParagraph(paragraph, sources, place !== undefined, texts);
  const isInUse = (source: FileParagraph) =>
    source === place || known.some(({ leaf }) => leaf?.paragraph === source);
  // A piece or a copy of a paragraph leaves to that what must not double.
  const parts = place ? addUnknown(known, sources.filter(isInUse)) : known;
  const content = joinFramed(frameParts(parts, sources, texts));
  const present = serializePropertiesOf(paragraph);
  if (!place) {
    const properties = texts.inOrder("w:pPr", present);
    return `${startOfParagraph(paragraph)}>${properties}${content}</w:p>`;
  }
  const inFile = place.propertiesOf(place.root);
  const properties = texts.edit(
    "w:pPr",
    inFile ? place.textOf(inFile) : "",
    serializePropertiesOf(before, paragraph),
    present,
  );
  const { open, close } = place.frameOf(place.root, properties);
  return open + content + close;
}

/** The parts, and between them what else stands in the paragraphs, unknown to the model. */
function addUnknown(parts: readonly Part[], sources: readonly FileParagraph[]): Part[] {
  const present = new Set(parts.flatMap(({ leaf }) => leaf?.around ?? []));
  const leaves = sources.flatMap((paragraph) => paragraph.leaves);
  const places = new Map(leaves.map((leaf, place) => [leaf, place]));
  const all: Part[] = [];
  let next = 0;
  const addUpTo = (end: number) => {
    for (; next < end; next++) {
      const leaf = leaves[next]!;
      const { paragraph, around } = leaf;
      const { known, filled } = paragraph;
      // It goes with an element that has lost all else.
      if (known.has(leaf) || around.some((one) => filled.has(one) && !present.has(one))) continue;
      const written = paragraph.textOf(leaf);
      all.push({
        strand: { thing: { type: "rawXml", xml: written } },
        written,
        kind: "light",
        leaf,
      });
    }
  };
  for (const part of parts) {
    if (part.leaf) addUpTo(places.get(part.leaf) ?? 0);
    all.push(part);
  }
  addUpTo(leaves.length);
  return all;
}
