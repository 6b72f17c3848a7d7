import type { BlockContent } from "../model/document";
import type { Hyperlink } from "../model/paragraph";
import { RELATIONSHIP_TYPES } from "../model/relationships";
import type { PartRelationships } from "./PartRelationships";
import { isHyperlink, recordsIn } from "./records";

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
    .filter((link) => link.href && (link.rId ? !leadsThere(link) : !link.anchor));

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
