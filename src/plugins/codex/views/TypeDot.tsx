import { getTypeConfig } from "../../popovers/entityTypeConfig";

/** The colour of an entity's type, always beside its name. */
export const TypeDot = ({ type, size = 8 }: { type: string; size?: number }) => (
  <i
    className="codex-dot"
    style={{ width: size, height: size, background: getTypeConfig(type).color }}
    aria-hidden="true"
  />
);
