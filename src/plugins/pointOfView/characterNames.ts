import { remember } from "../../model/remember";
import { type AnalysisEntity, isCharacterType } from "../analysis/AnalysisEntity";
import type { CharacterNames } from "./countMentions";

/** Whom the text means by a name, a nickname or a first name. Of two with the same it is the later one. */
export const buildCharacterNames = remember(
  (entities: readonly AnalysisEntity[]): CharacterNames =>
    new Map(
      entities
        .filter(({ type }) => isCharacterType(type))
        .flatMap(({ id, matchPatterns, otherPhrases }) => [
          ...matchPatterns.map((name) => [name.toLowerCase(), id] as const),
          ...otherPhrases.map((phrase) => [phrase.toLowerCase(), ""] as const),
        ]),
    ),
);
