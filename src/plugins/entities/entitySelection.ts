import { Listeners } from "../../model/Listeners";
import type { EntityMatch } from "./findEntities";

const listeners = new Listeners<EntityMatch | null>();

/** Tells which mention the author has clicked; null when the selection is taken back. */
export const onEntitySelection = listeners.add;

export const emitEntitySelection = (match: EntityMatch | null) => listeners.tell(match);
