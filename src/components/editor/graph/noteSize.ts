/** The size of a resting note in the map's units. */
export const NODE_WIDTH = 160;
export const NODE_HEIGHT = 100;

/** A note under the pointer, or selected, is a little larger. */
export const LIFTED_SCALE = 1.1;

/** A note that is opened on the map. Characters open on a card instead. */
export const EXPAND_SCALE = 2.3;
