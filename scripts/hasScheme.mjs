/** Whether a text begins like a link, and so is no path. A drive has a single letter. */
export const hasScheme = (text) => /^[a-z][a-z\d+.-]+:/i.test(text);
