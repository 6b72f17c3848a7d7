/** Whether a style is for the titles of chapters, whatever the author's program calls it. */
export const isChapterStyle = (styleId = ""): boolean =>
  /^(heading ?1|chapter|chapter ?heading)$/i.test(styleId);
