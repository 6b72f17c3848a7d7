interface EntityTypeConfig {
  label: string;
  /** The same hue as that of the type's highlights in the text. */
  color: string;
}

const CHARACTER: EntityTypeConfig = { label: "Character", color: "var(--doc-character)" };

/** By entity type, in lower case. */
const ENTITY_TYPE_CONFIG = new Map<string, EntityTypeConfig>(
  Object.entries({
    character: CHARACTER,
    location: { label: "Location", color: "var(--doc-location)" },
    organization: { label: "Organization", color: "var(--doc-organization)" },
    item: { label: "Item", color: "var(--doc-item)" },
    concept: { label: "Concept", color: "var(--doc-concept)" },
  }),
);

/** Other types are shown as characters. */
export const getTypeConfig = (type: string): EntityTypeConfig =>
  ENTITY_TYPE_CONFIG.get(type.toLowerCase()) ?? CHARACTER;
