/*
 * Turns parsed numbering definitions into lookups by list id. A list points to a shared
 * definition, which may in turn borrow its levels from another through a numbering style; getLevel
 * resolves both steps and puts the list's own overrides first. getSequence tells which lists count
 * together, so that a caller can keep one row of counters for each definition.
 */
import type {
  AbstractNumbering,
  ListLevel,
  NumberingDefinitions,
  NumberingInstance,
} from "./numberingDefinitions";
import { remember } from "./remember";

/** Finds the definition of a list level. */
export type NumberingMap = Readonly<{
  definitions: NumberingDefinitions;
  /** What holds for a level of a list, the list's own overrides included. */
  getLevel: (numId: number, ilvl: number) => ListLevel | undefined;
  /** Lists with one definition are counted together: what they share, and where a list starts anew. */
  getSequence: (numId: number) => { definitionId: number; restarts: readonly number[] } | undefined;
  /**
   * The definition as it was read: a style link is not followed here.
   */
  getAbstract: (abstractNumId: number) => AbstractNumbering | undefined;
  hasNumbering: (numId: number) => boolean;
}>;

export function createNumberingMap(definitions: NumberingDefinitions): NumberingMap {
  // If an id occurs twice, the later entry wins.
  const instances = new Map(definitions.nums.map((num) => [num.numId, num]));
  const abstracts = new Map(
    definitions.abstractNums.map((abstract) => [abstract.abstractNumId, abstract]),
  );

  function getLevel(numId: number, ilvl: number): ListLevel | undefined {
    const instance = instances.get(numId);
    if (!instance) return undefined;
    const abstract = abstracts.get(instance.abstractNumId);
    // The list's own override comes first; levels of the definition, or of the one it links to,
    // serve only where that gives nothing.
    return (
      overriddenLevel(instance, abstract, ilvl) ??
      levelOf(abstract && withLinkedLevels(abstract, definitions), ilvl)
    );
  }

  // Worked out once for every list. The id is that of the definition which really supplies the
  // levels, so a list that gets there by a style link counts on with those that name it directly.
  // If the definition is missing, the id named by the list stands.
  const sequences = new Map(
    definitions.nums.map(({ numId, abstractNumId, levelOverrides = [] }) => {
      const abstract = abstracts.get(abstractNumId);
      const linked = abstract && withLinkedLevels(abstract, definitions);
      // Compared with undefined because a start of 0 is an override too.
      const restarting = levelOverrides.filter((level) => level.startOverride !== undefined);
      return [
        numId,
        {
          definitionId: linked?.abstractNumId ?? abstractNumId,
          restarts: restarting.map(({ ilvl }) => ilvl),
        },
      ];
    }),
  );

  return {
    definitions,
    getLevel,
    getSequence: (numId) => sequences.get(numId),
    getAbstract: (abstractNumId) => abstracts.get(abstractNumId),
    hasNumbering: (numId) => instances.has(numId),
  };
}

/** The one map of the definitions. */
export const numberingMapOf = remember(createNumberingMap);

const levelOf = (abstract: AbstractNumbering | undefined, ilvl: number) =>
  abstract?.levels.find((level) => level.ilvl === ilvl);

function overriddenLevel(
  instance: NumberingInstance,
  abstract: AbstractNumbering | undefined,
  ilvl: number,
): ListLevel | undefined {
  const override = instance.levelOverrides?.find((candidate) => candidate.ilvl === ilvl);
  const level = override?.lvl ?? levelOf(abstract, ilvl);
  // Without a start of its own, the override counts only if it brings a whole level; otherwise
  // undefined sends getLevel on to the definition.
  if (!level || override?.startOverride === undefined) return override?.lvl;
  // A copy, since other lists share the level and must keep their own start.
  return { ...level, start: override.startOverride };
}

/** A definition without levels that names a numbering style has the levels of that style. */
function withLinkedLevels(
  abstract: AbstractNumbering,
  { abstractNums }: NumberingDefinitions,
): AbstractNumbering {
  const { numStyleLink, levels } = abstract;
  if (!numStyleLink || levels.length > 0) return abstract;
  // The definition must have levels itself, so one that is empty is passed over and a link is
  // followed for a single step.
  const isLinked = (other: AbstractNumbering) =>
    other.styleLink === numStyleLink && other.levels.length > 0;
  return abstractNums.find(isLinked) ?? abstract;
}
