import type { OrphanedNode } from "./graph/buildGraph";
import { TypeSwatch } from "./TypeSwatch";

interface FilteredOutProps {
  nodes: readonly OrphanedNode[];
  /** No type is switched off: their partners appear further on in the book. */
  isComplete: boolean;
}

/** The notes that are missing because nothing on the map is joined to them. */
export const FilteredOut = ({ nodes, isComplete }: FilteredOutProps) => (
  <section className="world-map__panel world-map__filtered-out">
    <h2>
      Filtered Out <b>{nodes.length}</b>
    </h2>
    <p>
      {isComplete
        ? "Not joined to anyone yet at this point of the story."
        : "Hidden by filters. Re-enable a type to bring them back."}
    </p>
    <ul>
      {nodes.map(({ id, name, type, originalConnectionCount }) => (
        <li key={id} title={`${name} (${type})`}>
          <TypeSwatch type={type} isRound />
          <span>{name}</span>
          {originalConnectionCount}
        </li>
      ))}
    </ul>
  </section>
);
