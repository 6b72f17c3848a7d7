/*
 * Writes a part's blocks one after another through a `BlockWriter`, adds the last section, and
 * sets the result between the unchanged text before and after the body. The positions in `source`
 * drive the slicing, and prefixes are declared in the head only after the blocks are written. It
 * pauses between blocks when due, so a long part does not hold up the thread.
 */
import type { BlockContent } from "../../model/document";
import { pauseIfDue } from "../../model/pauseIfDue";
import { parseSectionProperties } from "../../model/read/parseSectionProperties";
import { findChild } from "../../model/read/xml";
import type { SectionProperties } from "../../model/section";
import { isAsRead, type PartSource } from "../../model/source";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { serializeSectionProperties } from "../write/serializeSectionProperties";
import { BlockWriter } from "./BlockWriter";
import { carryEditOver } from "./carryEditOver";
import { freeEditedControls } from "./freeEditedControls";
import { declarePrefixes, findRootTag } from "./partText";
import type { BlockXml } from "./placeBlocks";

type EditedPart = Readonly<{
  /** What `source` was read from. */
  text: string;
  /**
   * Its positions index into `text`, so the two have to come from the same reading.
   */
  source: PartSource;
  theme: Theme;
  blocks: readonly BlockContent[];
  /** Of the last section; only the main part has any. */
  section?: SectionProperties | undefined;
}>;

/** A part with its present blocks, in several strings. Whatever the author left alone stays as it is. */
export async function rewritePart(part: EditedPart): Promise<readonly string[]> {
  const { text, source, theme, blocks } = part;
  const writer = new BlockWriter(text, source, theme);
  const written: BlockXml[] = [];
  for (const block of blocks) {
    await writer.prepare(block);
    written.push(...writer.write(block));
    // Waits only when a pause is really due; awaiting after each block would cost a turn of the
    // queue each time.
    const pause = pauseIfDue();
    if (pause) await pause;
  }
  written.push(writeSection(part));
  await pauseIfDue();

  const { start, end } = source.body;
  const [tag = "", ...rest] = writer.fill(source.body, written);
  // `changedTexts` is read after the loop, since prefixes used by any of the written blocks must
  // be declared in front of them all.
  const head = declarePrefixes(text.slice(0, start) + tag, writer.changedTexts);
  return freeEditedControls([head, ...rest, text.slice(end)], text);
}

function writeSection({ text, source, section }: EditedPart): BlockXml {
  // The name is matched by its ending, so the prefix the file uses does not matter. The last match
  // counts.
  const place = source.body.content.findLast(
    (node) => node.type === "other" && node.name.endsWith("sectPr"),
  );
  const inFile = place ? text.slice(place.start, place.end) : "";
  // A section that is missing from the model or unchanged returns the file's text as it is.
  if (!section || isAsRead(section)) return { xml: inFile, place };

  // Read among the declarations of its part, as it was the first time.
  const { tag, name } = findRootTag(text);
  // The slice alone lacks its namespace declarations, so it is wrapped in the root tag of the part
  // before it is parsed.
  const before = parseSectionProperties(
    findChild(readElement(`${tag}${inFile}</${name}>`), "sectPr"),
  );
  // The old and new sections are serialized the same way, so they differ only by the edit, which
  // is then carried into the file's own text. Without a section in the file, the old side is empty
  // too.
  return {
    xml: carryEditOver(
      "w:sectPr",
      inFile,
      inFile && serializeSectionProperties(before),
      serializeSectionProperties(section),
    ),
    place,
  };
}
