import type { Paragraph } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import { serializePropertiesOf, startOfParagraph } from "../write/serializeParagraph";
import type { FileParagraph } from "./FileParagraph";
import { type FramedText, fillFrames } from "./fillFrames";
import { frameParts } from "./frameParts";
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
  const parts = partsOfParagraph(paragraph, sources, place !== undefined, texts);
  const framed = frameParts(parts, sources, texts);
  const present = serializePropertiesOf(paragraph);
  if (!place) {
    // A piece or a copy of a paragraph leaves to that what must not double.
    const properties = texts.inOrder("w:pPr", present);
    return `${startOfParagraph(paragraph)}>${properties}${fillFrames(framed, false)}</w:p>`;
  }
  const inFile = place.propertiesOf(place.root);
  const properties = texts.edit(
    "w:pPr",
    inFile ? place.textOf(inFile) : "",
    serializePropertiesOf(before, paragraph),
    present,
  );
  // The content of a joined paragraph stands in this one without the element around it.
  const contentOf = (source: FileParagraph) => ({
    ...source.frameOf(source.root),
    open: "",
    close: "",
  });
  let frame = contentOf(place);
  const content: FramedText[] = [{ written: "", frames: [frame] }];
  for (const [index, text] of framed.entries()) {
    const source = parts[index]?.place?.paragraph;
    if (source && source.root !== frame.owner) frame = contentOf(source);
    content.push({ ...text, frames: [frame, ...text.frames] });
  }
  const { open, close } = place.frameOf(place.root, properties);
  return open + fillFrames(content, true) + close;
}
