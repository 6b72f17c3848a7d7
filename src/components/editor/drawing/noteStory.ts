/*
 * Gathers what an opened note shows from a node, its analysis detail and the book. The detail may
 * have any shape: what is no record counts as empty. A description wins; without one the text is
 * put together from mentions in the manuscript, and failing that a fixed sentence stands in, with
 * `source` telling which case it was.
 */
import { countOf } from "../../../model/countOf";
import { isRecord } from "../../../model/isRecord";
import type { BookRecord } from "../../../services/records/bookRecord";
import { cutOff, findNames, passagesAbout, sumCounts } from "../bookMentions";
import type { StoryNode } from "../graph/readStory";
import { readText, readTexts } from "../readValues";

/** What an opened note tells. */
export interface NoteStory {
  name: string;
  type: string;
  role: string;
  traits: string[];
  text: string;
  /** Found by the analysis, put together from mentions, or a word that there is nothing. */
  source: "description" | "mentions" | "none";
  significance: string;
  connectionCount: number;
}

const QUOTE_LENGTH = 80;

export function tellNoteStory(
  node: StoryNode,
  detail: unknown,
  book: BookRecord,
  connectionCount: number,
): NoteStory {
  const known = isRecord(detail) ? detail : {};
  const description = readText(known.description);
  const mentioned = description ? "" : describeMentions(node, book);
  return {
    name: node.name,
    type: node.type,
    role: readText(known.role),
    traits: readTexts(known.traits),
    text: description || mentioned || "No analysis on file for this entity.",
    source: description ? "description" : mentioned ? "mentions" : "none",
    significance: readText(known.significance),
    connectionCount,
  };
}

/**
 * Gives an empty string when there is neither a count nor a quote, which makes tellNoteStory fall
 * through to "none".
 */
function describeMentions({ name, type }: StoryNode, book: BookRecord): string {
  const { topPlaces, topPeople, topOrganizations } =
    book.manuscriptAnalysis?.nlpAnalysis?.entities ?? {};
  // A type other than these two is looked up in all three lists, and the counts found are added
  // up.
  const lists =
    type === "Location"
      ? [topPlaces]
      : type === "Organization"
        ? [topOrganizations]
        : [topPlaces, topPeople, topOrganizations];
  const count = sumCounts(lists.flatMap((list) => findNames(name, list)));
  const quote = passagesAbout(name, book)[0]?.quote;
  const sentence = count > 0 && `Mentioned ${countOf(count, "time")} in the manuscript.`;
  // Either part may be absent; the filter keeps a lone one free of a stray space.
  return [sentence, quote && `“${cutOff(quote, QUOTE_LENGTH)}”`].filter(Boolean).join(" ");
}
