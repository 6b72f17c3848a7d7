import { NODE_BORDER_COLORS, type NodeType } from "./graph/nodeTypes";

/** The colour of a kind of note, beside its name. */
export const TypeSwatch = ({ type, isRound = false }: { type: NodeType; isRound?: boolean }) => (
  <i
    className={isRound ? "world-map__dot" : "world-map__square"}
    style={{ background: NODE_BORDER_COLORS[type] }}
  />
);
