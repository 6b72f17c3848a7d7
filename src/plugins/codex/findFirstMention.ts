import type { Node } from "prosemirror-model";
import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import { buildEntityRegex, buildPatternLookup, matchesFromText } from "../entities/findEntities";
import { collectDocTextRange, getBlockText } from "../overlays/text/flattenText";

/**
 * Where the text first names an entity, null when it never does. `entities` are all of them: "Anna" in
 * "Anna Maria" may be somebody else.
 */
export function findFirstMention(
  doc: Node,
  entity: AnalysisEntity,
  entities: readonly AnalysisEntity[],
): number | null {
  const ownNames = buildEntityRegex([entity]);
  const allNames = buildEntityRegex(entities);
  if (!ownNames || !allNames) return null;
  const lookup = buildPatternLookup(entities);
  for (let index = 0; index < doc.childCount; index++) {
    // Few names are found quickly, so most paragraphs are searched for these only.
    if (getBlockText(doc.child(index)).search(ownNames) < 0) continue;
    const { combined, posMap } = collectDocTextRange(doc, index, index);
    const mentions = matchesFromText(combined, posMap, allNames, lookup);
    const first = mentions.find(({ entityId }) => entityId === entity.id);
    if (first) return first.from;
  }
  return null;
}
