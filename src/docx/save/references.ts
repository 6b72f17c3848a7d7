import type { BlockContent, MediaFile } from "../../model/document";
import type { Image } from "../../model/drawing";
import type { Hyperlink } from "../../model/paragraph";
import { pauseIfDue } from "../../model/pauseIfDue";
import { RELATIONSHIP_TYPES } from "../../model/read/relationships";
import { type PartSource, recordAsRead, sourceOf } from "../../model/source";
import type { DocxArchive } from "./DocxArchive";
import { collectNewImages, processNewImages } from "./newImages";
import type { PartRelationships } from "./PartRelationships";
import {
  type EditRecord,
  isHyperlink,
  isImage,
  isRawXml,
  recordsIn,
  replaceRecords,
} from "./records";

type PartOfPackage = Readonly<{
  archive: DocxArchive;
  relationships: PartRelationships;
  media: ReadonlyMap<string, MediaFile>;
  source?: PartSource | undefined;
  /** Has a say in every record that is written anew. */
  edit?: EditRecord;
}>;

/**
 * The blocks of a part, in which every picture and link has a relationship that leads to it. Changed
 * blocks are copies, untouched ones need nothing.
 */
export async function withReferences(
  blocks: readonly BlockContent[],
  { archive, relationships, media, source, edit = (record) => record }: PartOfPackage,
): Promise<readonly BlockContent[]> {
  const isPictureId = (rId: string) => relationships.get(rId)?.type.endsWith("/image") === true;
  const isStored = ({ rId, src }: Image) => {
    const target = relationships.get(rId)?.target.replace(/^\//, "") ?? "";
    return isPictureId(rId) && media.get(target)?.dataUrl === src;
  };
  // An object from elsewhere cannot come without its parts, and its ids mean something else here.
  const namesOnlyKnown = (xml: string) =>
    [...xml.matchAll(/\sr:\w+="([^"]+)"/g)].every(([, id = ""]) => {
      const type = relationships.get(id)?.type;
      return type && !type.endsWith("/styles");
    });
  const leadsThere = ({ rId = "", href }: Hyperlink) => relationships.get(rId)?.target === href;

  const changed = blocks.filter((block) => !source || !sourceOf(block, source));
  const images: Image[] = [];
  const links: Hyperlink[] = [];
  for (const block of changed) {
    images.push(...collectNewImages([block], isStored));
    links.push(...collectHyperlinksWithoutRId([block], leadsThere));
    await pauseIfDue();
  }
  const imageIds = await processNewImages(images, archive, relationships);
  const linkIds = processNewHyperlinks(links, relationships);

  const copies = new Map<BlockContent, BlockContent>();
  for (const block of changed) {
    // What was read with the block needs nothing either: its text is still there.
    const old = recordAsRead(block);
    const asRead = new Set(source && sourceOf(old, source) ? recordsIn(old) : []);
    const idsAsRead = new Set([...asRead].filter(isImage).map((image) => image.rId));
    const replace = (record: object) => {
      if (asRead.has(record)) return record;
      const rId = imageIds.get(record) ?? linkIds.get(record);
      if (rId) return { ...record, rId };
      // A link that runs a script gets none.
      if (isHyperlink(record) && record.rId && !leadsThere(record)) return { ...record, rId: "" };
      if (isRawXml(record) && !namesOnlyKnown(record.xml)) return { ...record, xml: "" };
      if (!isImage(record)) return edit(record);
      const isLost = !isPictureId(record.rId) && !idsAsRead.has(record.rId);
      if (isLost) return { ...record, rId: "" };
      const isLinked = relationships.get(record.rId)?.targetMode === "External";
      return isLinked ? { ...record, linked: true } : record;
    };
    copies.set(block, replaceRecords(block, replace));
    await pauseIfDue();
  }
  return blocks.map((block) => copies.get(block) ?? block);
}

/**
 * The links to the outside that need a relationship, in document order. One whose relationship does
 * not lead where the link now does needs another.
 */
export const collectHyperlinksWithoutRId = (
  blocks: readonly BlockContent[],
  leadsThere: (link: Hyperlink) => boolean = () => true,
): Hyperlink[] =>
  [...recordsIn(blocks)]
    .filter(isHyperlink)
    .filter((link) => link.href && (link.rId ? !leadsThere(link) : !link.anchor))
    .filter(({ href }) => !/^(java|vb)script:/i.test(withoutSpace(href)));

/** Programs that follow links pass over it. */
const withoutSpace = (href = "") => href.replace(/[\0-\x20]/g, "");

/** Returns the ids of the new relationships. */
export function processNewHyperlinks(
  links: readonly Hyperlink[],
  relationships: PartRelationships,
): ReadonlyMap<object, string> {
  return new Map(
    links.map((link) => [
      link,
      relationships.add(RELATIONSHIP_TYPES.hyperlink, link.href ?? "", "External"),
    ]),
  );
}
