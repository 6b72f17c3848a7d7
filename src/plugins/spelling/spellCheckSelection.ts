import { Listeners } from "../../model/Listeners";
import type { Misspelling } from "./findMisspellings";

const listeners = new Listeners<Misspelling>();

/** Tells which misspelling the author has clicked. Gives back the function that ends it. */
export const onSpellCheckSelection = listeners.add;

export const emitSpellCheckSelection = (misspelling: Misspelling) => listeners.tell(misspelling);
