import type { Paragraph } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import { serializePropertiesOf, startOfParagraph } from "../write/serializeParagraph";
import { fragmentsOfParagraph, type Sources } from "./fragmentsOfParagraph";
import { joinFragments } from "./joinFragments";
import { wrapFragments } from "./wrapFragments";

/** Writes a paragraph with all that is left of its sources as it stands there. */
export function rewriteParagraph(paragraph: Paragraph, sources: Sources): string {
  const { paragraphs, texts } = sources;
  const before = recordAsRead(paragraph);
  const replaced = paragraphs.find(({ record }) => record === before);
  const fragments = fragmentsOfParagraph(paragraph, sources, replaced !== undefined);
  const unmodelled = paragraphs.map((source) => source.unmodelled);
  const content = joinFragments(wrapFragments(paragraph, fragments, sources), {
    // A piece or a copy of a paragraph leaves to that what must not double.
    leaves: replaced ? unmodelled.flatMap(({ leaves }) => leaves) : [],
    knownOwners: new Set(unmodelled.flatMap(({ knownOwners }) => [...knownOwners])),
  }).join("");
  const present = serializePropertiesOf(paragraph);
  if (!replaced) {
    return `${startOfParagraph(paragraph)}>${texts.inOrder("w:pPr", present)}${content}</w:p>`;
  }
  const { startTag, properties, endTag } = replaced.wrapper;
  const old = serializePropertiesOf(before, paragraph);
  return startTag + texts.edit("w:pPr", properties, old, present) + content + endTag;
}
