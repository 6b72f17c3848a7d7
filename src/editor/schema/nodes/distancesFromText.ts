// Pixels between a picture or table and the text around it, where the file does not say.

export const BESIDE_TEXT_PX = 12;

/** On a line of its own. */
export const BETWEEN_LINES_PX = 6;
