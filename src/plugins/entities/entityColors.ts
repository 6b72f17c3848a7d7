/** By entity type, in lower case. */
const ENTITY_COLORS = new Map(
  Object.entries({
    character: createColors("99, 102, 241"),
    location: createColors("16, 185, 129"),
    organization: createColors("245, 158, 11"),
    item: createColors("168, 85, 247"),
    concept: createColors("236, 72, 153"),
  }),
);

interface EntityColors {
  background: string;
  /** While the mention is hovered or selected. */
  activeBackground: string;
  underline: string;
}

/** Other types look like characters. */
export const getEntityColor = (type: string): EntityColors =>
  ENTITY_COLORS.get(type.toLowerCase()) ?? createColors("99, 102, 241");

function createColors(rgb: string): EntityColors {
  return {
    background: `rgba(${rgb}, 0.18)`,
    activeBackground: `rgba(${rgb}, 0.45)`,
    underline: `rgb(${rgb})`,
  };
}
