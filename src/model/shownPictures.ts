/**
 * Any MIME type outside this set counts as displayable, matched case-sensitively.
 */
const NOT_SHOWN = new Set(["image/x-emf", "image/x-wmf", "image/tiff"]);

export const isShownByBrowsers = (mimeType: string) => !NOT_SHOWN.has(mimeType);
