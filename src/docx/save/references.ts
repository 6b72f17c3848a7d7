import type { BlockContent, MediaFile } from "../../model/document";
import type { Image } from "../../model/drawing";
import type { Hyperlink } from "../../model/paragraph";
import { pauseIfDue } from "../../model/pauseIfDue";
import { isOfKind, RELATIONSHIP_TYPES } from "../../model/read/relationships";
import { type PartSource, recordAsRead, sourceOf } from "../../model/source";
import { updateRecord } from "../../model/updateRecord";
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
  const isPictureId = (rId: string) => isOfKind(relationships.get(rId), "image");
  const isStored = ({ rId, src }: Image) => {
    const target = relationships.get(rId)?.target.replace(/^\//, "") ?? "";
    const file = isPictureId(rId) ? media.get(target) : undefined;
    return file !== undefined && (file.address ?? file.dataUrl) === src;
  };
  // An object from elsewhere cannot come without its parts, and its ids mean something else here.
  const namesOnlyKnown = (xml: string) =>
    [...xml.matchAll(/\sr:\w+="([^"]+)"/g)].every(([, id = ""]) => {
      const type = relationships.get(id)?.type;
      return type && !type.endsWith("/styles");
    });
  const leadsThere = ({ rId = "", href }: Hyperlink) => relationships.get(rId)?.target === href;

  const isFromHere = (block: BlockContent) => source && sourceOf(block, source);
  const changed = blocks
    .filter((block) => !isFromHere(block))
    .map((block) => {
      const old = recordAsRead(block);
      return isFromHere(old)
        ? { block, old, added: withoutItemsOf(old, block) }
        : { block, added: block };
    });
  const images: Image[] = [];
  const links: Hyperlink[] = [];
  for (const { added } of changed) {
    images.push(...collectNewImages([added], isStored));
    links.push(...collectHyperlinksWithoutRId([added], leadsThere));
    await pauseIfDue();
  }
  const imageIds = await processNewImages(images, { archive, relationships, media });
  const linkIds = processNewHyperlinks(links, relationships);

  const copies = new Map<BlockContent, BlockContent>();
  for (const { block, old, added } of changed) {
    // What was read with the block needs nothing either: its text is still there.
    const asRead = new Set(old && recordsIn(withoutItemsOf(block, old)));
    const isIdAsRead = (rId: string) =>
      [...recordsIn(old)].some((one) => isImage(one) && one.rId === rId);
    const replace = (record: object) => {
      if (asRead.has(record)) return record;
      const rId = imageIds.get(record) ?? linkIds.get(record);
      if (rId) return { ...record, rId };
      // A link that runs a script gets none.
      if (isHyperlink(record) && record.rId && !leadsThere(record)) return { ...record, rId: "" };
      if (isRawXml(record) && !namesOnlyKnown(record.xml)) return { ...record, xml: "" };
      if (!isImage(record)) return edit(record);
      const isLost = !isPictureId(record.rId) && !isIdAsRead(record.rId);
      if (isLost) return { ...record, rId: "" };
      const isLinked = relationships.get(record.rId)?.targetMode === "External";
      return isLinked ? { ...record, linked: true } : record;
    };
    copies.set(block, putBack(block, added, replaceRecords(added, replace)));
    await pauseIfDue();
  }
  return blocks.map((block) => copies.get(block) ?? block);
}

/** A paragraph without the items that also stand in another: a whole book sometimes. */
function withoutItemsOf(other: BlockContent, block: BlockContent): BlockContent {
  if (block.type !== "paragraph" || other.type !== "paragraph") return block;
  const known = new Set(other.content);
  return { ...block, content: block.content.filter((item) => !known.has(item)) };
}

/** The block with what an edit has made of some of its items. */
function putBack(block: BlockContent, some: BlockContent, edited: BlockContent): BlockContent {
  if (block.type !== "paragraph" || some.type !== "paragraph" || edited.type !== "paragraph") {
    return edited;
  }
  const places = new Map(some.content.map((item, index) => [item, index]));
  const content = block.content.map((item) => edited.content[places.get(item) ?? -1] ?? item);
  return updateRecord(block, { ...edited, content });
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
