import type { Paragraph } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import { serializePropertiesOf, startOfParagraph } from "../write/serializeParagraph";
import { fragmentsOfParagraph, type Sources } from "./fragmentsOfParagraph";
import { joinFragments } from "./joinFragments";
import type { ParagraphInFile } from "./paragraphInFile";
import { wrapFragments } from "./wrapFragments";

/** Writes a paragraph with all that is left of its sources as it stands there. */
export function rewriteParagraph(paragraph: Paragraph, sources: Sources): string {
  const replaced = findReplaced(paragraph, sources);
  return frameParagraph(paragraph, replaced, sources.texts, rewriteContent(paragraph, sources));
}

const findReplaced = (paragraph: Paragraph, { paragraphs }: Sources) =>
  paragraphs.find(({ record }) => record === recordAsRead(paragraph));

export function rewriteContent(paragraph: Paragraph, sources: Sources): string {
  const isReplacing = findReplaced(paragraph, sources) !== undefined;
  const fragments = fragmentsOfParagraph(paragraph, sources, isReplacing);
  const unmodelled = sources.paragraphs.map((source) => source.unmodelled);
  return joinFragments(wrapFragments(paragraph, fragments, sources), {
    // A piece or a copy of a paragraph leaves to that what must not double.
    leaves: isReplacing ? unmodelled.flatMap(({ leaves }) => leaves) : [],
    knownOwners: new Set(unmodelled.flatMap(({ knownOwners }) => [...knownOwners])),
  }).join("");
}

/** Puts the written content of a paragraph between its tags. `replaced` is that in whose place it stands. */
export function frameParagraph(
  paragraph: Paragraph,
  replaced: Pick<ParagraphInFile, "record" | "wrapper"> | undefined,
  texts: Sources["texts"],
  content: string,
): string {
  const present = serializePropertiesOf(paragraph);
  if (!replaced) {
    return `${startOfParagraph(paragraph)}>${texts.inOrder("w:pPr", present)}${content}</w:p>`;
  }
  const { startTag, properties, endTag } = replaced.wrapper;
  const old = serializePropertiesOf(replaced.record, paragraph);
  return startTag + texts.edit("w:pPr", properties, old, present) + content + endTag;
}
