/**
 * Models write straight quotation marks and apostrophes. Where the manuscript has curly ones only, its
 * new text gets them too.
 */
export function curlMarks(text: string, manuscript: string): string {
  const has = (mark: string) => manuscript.includes(mark);
  const quoted = /“\p{L}/u.test(manuscript) && !has('"') ? curl(text, '"', "“", "”") : text;
  // Not every manuscript has single quotation marks; the apostrophe looks like the closing one.
  return has("’") && !has("'") ? curl(quoted, "'", has("‘") ? "‘" : "’", "’") : quoted;
}

const curl = (text: string, straight: string, opening: string, closing: string) =>
  text
    .replace(new RegExp(`(?<=^|[\\s([—–“‘])${straight}`, "gm"), opening)
    .replaceAll(straight, closing);
