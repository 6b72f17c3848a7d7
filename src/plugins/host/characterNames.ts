import { type AnalysisEntity, isCharacterType } from "../analysis/AnalysisEntity";
import type { CharacterNames } from "../pointOfView/countMentions";

const MIN_FIRST_NAME_LENGTH = 3;

/** Whom the text means by a name, a nickname or a first name. Of two with the same it is the later one. */
export const buildCharacterNames = (entities: readonly AnalysisEntity[]): CharacterNames =>
  new Map(
    entities
      .filter(({ type }) => isCharacterType(type))
      .flatMap(({ id, canonicalName, aliases }) =>
        [canonicalName, ...aliases, ...listFirstName(canonicalName)].map((name) => [
          name.toLowerCase(),
          id,
        ]),
      ),
  );

function listFirstName(name: string): string[] {
  const [first = "", ...others] = name.split(/\s+/);
  return others.length > 0 && first.length >= MIN_FIRST_NAME_LENGTH ? [first] : [];
}
