import { escapeRegExp } from "../../../src/model/escapeRegExp";
import type { TakeTurns } from "../takeTurns";
import { quotationsIn } from "../text/quotations";
import { type Manuscript, pageIndexAt } from "../text/readManuscript";
import type { FoundName } from "./findNames";

/** What the pages tell about a name. */
export interface LocatedName extends Pick<FoundName, "type" | "forms" | "otherPhrases"> {
  mentionCount: number;
  /** How many paragraphs hold something that he or she says. */
  speechCount: number;
  /** The pages that hold the name, from 0 and in their order. */
  pages: number[];
}

export function locateName(name: FoundName, { paragraphs }: Manuscript): LocatedName {
  const pages = new Set<number>();
  const speeches = new Set<number>();
  for (const mention of name.mentions) {
    const paragraph = paragraphs[mention.paragraph]!;
    pages.add(pageIndexAt(paragraph, mention.start / paragraph.text.length));
    if (isSpeaker(mention, paragraph.text)) speeches.add(mention.paragraph);
  }
  return {
    type: name.type,
    forms: name.forms,
    otherPhrases: name.otherPhrases,
    mentionCount: name.mentions.length,
    speechCount: speeches.size,
    pages: [...pages].sort((a, b) => a - b),
  };
}

/** "said Emma" beside a speech, not within it. */
function isSpeaker({ speaks, start }: FoundName["mentions"][number], text: string): boolean {
  if (!speaks) return false;
  const quotations = quotationsIn(text);
  return (
    quotations.length > 0 &&
    !quotations.some((speech) => speech.start <= start && start < speech.end)
  );
}

/** Looks for names that the author gave, whatever the text uses them for. */
export async function findGivenNames(
  names: readonly string[],
  { paragraphs }: Manuscript,
  takeTurns: TakeTurns,
): Promise<FoundName[]> {
  const found = names.map(
    (name): FoundName => ({ type: "Character", forms: [name], otherPhrases: [], mentions: [] }),
  );
  const patterns = names.map(
    (name) => new RegExp(`(?<!\\p{L})${escapeRegExp(name)}(?!\\p{L})`, "giu"),
  );
  for (const [paragraph, { text }] of paragraphs.entries()) {
    await takeTurns();
    for (const [index, pattern] of patterns.entries()) {
      for (const { index: start } of text.matchAll(pattern)) {
        found[index]?.mentions.push({ paragraph, start, speaks: false });
      }
    }
  }
  return found.filter(({ mentions }) => mentions.length > 0);
}
