import { remember } from "../../model/remember";
import { type AnalysisEntity, isCharacterType } from "../analysis/AnalysisEntity";
import { type CharacterNames, NOBODY } from "./countMentions";

/** Whom the text means by a name, a nickname or a first name. Of two with the same it is the later one. */
export const buildCharacterNames = remember(
  (entities: readonly AnalysisEntity[]): CharacterNames => {
    const names = new Map<string, string>();
    const add = (name: string, id: string) => {
      const key = name.toLowerCase();
      names.delete(key); // or the later character would come before others
      names.set(key, id);
    };
    for (const { id, type, matchPatterns, otherPhrases = [] } of entities) {
      if (!isCharacterType(type)) continue;
      for (const name of matchPatterns) add(name, id);
      for (const phrase of otherPhrases) add(phrase, NOBODY);
    }
    return names;
  },
);
