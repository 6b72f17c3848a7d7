import type { Language } from "../text/languages";
import type { Mention } from "./readMentions";

/** All mentions of one name. */
export class NameRecord {
  readonly name: string;
  /** "Grace", "Will" and "Death" are words as well, and mostly that. */
  readonly isWord: boolean;
  /** By the title that stands before the name; "" without one. */
  readonly byTitle = new Map<string, Mention[]>();
  count = 0;

  constructor(name: string, isWord: boolean) {
    this.name = name;
    this.isWord = isWord;
  }

  add(mention: Mention) {
    const alike = this.byTitle.get(mention.title);
    if (alike) alike.push(mention);
    else this.byTitle.set(mention.title, [mention]);
    this.count++;
  }

  /** Undefined for what is neither, such as "the Lancasters". */
  kindIn({ capitalizesNouns }: Language): "Character" | "Location" | undefined {
    const mentions = [...this.byTitle.values()].flat();
    const free = mentions.filter(({ hasDeterminer }) => !hasDeterminer);
    if (free.length < mentions.length / 2) return undefined;
    // "Sarah Abraham’s wife" is no Sarah Abraham.
    if (this.name.includes(" ") && mentions.every(({ hasEnding }) => hasEnding)) return undefined;
    // One more, so that a single clue doesn't decide about a rare name.
    const person = free.filter((one) => one.title || one.actsLikePerson).length / (free.length + 1);
    const place = free.filter(({ isWhere }) => isWhere).length / (free.length + 1);
    if (place > 0.2 && place > 2 * person) return "Location";
    if (this.isWord) return person > 0.3 ? "Character" : undefined;
    // A name that tells nothing is a person's, unless it may be any noun.
    return person > 0.12 || !capitalizesNouns ? "Character" : undefined;
  }
}
