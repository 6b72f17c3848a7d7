import type { Paragraph } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import { serializePropertiesOf, startOfParagraph } from "../write/serializeParagraph";
import { fillFrames } from "./fillFrames";
import { frameParts } from "./frameParts";
import { partsOfParagraph, type Sources } from "./partsOfParagraph";

/** Writes a paragraph with all that is left of its sources as it stands there. */
export function rewriteParagraph(paragraph: Paragraph, sources: Sources): string {
  const { paragraphs, texts } = sources;
  const before = recordAsRead(paragraph);
  const replaced = paragraphs.find(({ record }) => record === before);
  const parts = frameParts(partsOfParagraph(paragraph, sources, replaced !== undefined), sources);
  // A piece or a copy of a paragraph leaves to that what must not double.
  const content = fillFrames(parts, {
    leaves: replaced ? paragraphs.flatMap(({ rest }) => rest) : [],
    filled: new Set(paragraphs.flatMap(({ filled }) => [...filled])),
  }).join("");
  const present = serializePropertiesOf(paragraph);
  if (!replaced) {
    return `${startOfParagraph(paragraph)}>${texts.inOrder("w:pPr", present)}${content}</w:p>`;
  }
  const { tag, properties, close } = replaced.frame;
  const old = serializePropertiesOf(before, paragraph);
  return tag + texts.edit("w:pPr", properties, old, present) + content + close;
}
