/*
 * Lists the relationship categories in their given order, with a swatch and a label that is
 * repeated as the tooltip; it takes no props and holds no state.
 */
import { RelationshipKeySwatch } from "./drawing/RelationshipKeySwatch";
import { RELATIONSHIP_CATEGORIES, RELATIONSHIP_LABELS } from "./graph/relationships";

export const RelationshipKey = () => (
  <section className="world-map__panel world-map__key">
    <h2>Relationship Key</h2>
    <ul>
      {RELATIONSHIP_CATEGORIES.map((category) => (
        <li key={category} title={RELATIONSHIP_LABELS[category]}>
          <RelationshipKeySwatch category={category} />
          {RELATIONSHIP_LABELS[category]}
        </li>
      ))}
    </ul>
  </section>
);
