import type { Node } from "prosemirror-model";
import {
  extractParagraphsCached,
  type ParagraphExtent,
} from "../overlays/paragraphs/paragraphExtents";
import { WorkerRequests } from "../overlays/rescan/WorkerRequests";
import { getBlockText } from "../overlays/text/flattenText";
import type { TextRange } from "../overlays/text/textChange";
import { colorCharacters } from "./characterColor";
import type { CharacterNames, MentionCounts } from "./countMentions";
import type { MentionsResult } from "./povWorker";

/** Whom a paragraph is about. */
export interface ParagraphPov extends TextRange {
  characterId: string;
  color: string;
}

const counter = new WorkerRequests<MentionsResult>(
  () => new Worker(new URL("./povWorker.ts", import.meta.url), { type: "module" }),
  "mentions-result",
);

/** The one whom a paragraph names most, by the names it was searched for; null when it names nobody. */
const knownPovs = new WeakMap<CharacterNames, WeakMap<Node, string | null>>();

/** One for each paragraph that names a character. Only paragraphs that are new are searched. */
export async function computeParagraphPovsAsync(
  doc: Node,
  characterNames: CharacterNames,
): Promise<ParagraphPov[]> {
  if (characterNames.size === 0) return [];
  const povs = knownPovs.get(characterNames) ?? new WeakMap<Node, string | null>();
  knownPovs.set(characterNames, povs);
  const paragraphs = extractParagraphsCached(doc);
  const unknown = paragraphs.filter(({ node }) => !povs.has(node));
  const counts = await countMentionsAsync(unknown, characterNames);
  for (const [index, { node }] of unknown.entries()) {
    povs.set(node, findDominantCharacter(counts.get(index)));
  }
  const colors = colorCharacters(characterNames);
  return paragraphs.flatMap(({ node, from, to }) => {
    const characterId = povs.get(node);
    const color = characterId && colors.get(characterId);
    return color ? { from, to, characterId, color } : [];
  });
}

async function countMentionsAsync(
  paragraphs: readonly ParagraphExtent[],
  characterNames: CharacterNames,
): Promise<MentionsResult["result"]> {
  if (paragraphs.length === 0) return new Map();
  const texts = paragraphs.map(({ node }) => getBlockText(node));
  return (await counter.ask("count-mentions", { texts, characterNames })).result;
}

/** Of those named equally often, the one named first. */
function findDominantCharacter(counts: MentionCounts = new Map()): string | null {
  const highest = Math.max(...counts.values());
  return [...counts].find(([, count]) => count === highest)?.[0] ?? null;
}
