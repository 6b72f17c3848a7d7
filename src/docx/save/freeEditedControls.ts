/**
 * The pieces of a part that was read from `source`. Content controls that were edited no longer say
 * that they hold a placeholder, or what stands elsewhere in the package, such as the book's title:
 * other programs would put that in the place of what the author wrote.
 */
export function freeEditedControls(pieces: readonly string[], source: string): readonly string[] {
  if (!source.includes(":dataBinding") && !source.includes(":showingPlcHdr")) return pieces;
  const text = pieces.join("");
  const written: string[] = [];
  let at = 0;
  let sourceAt = 0;
  for (const { 0: tie, index } of text.matchAll(TIES)) {
    const asWritten = text.slice(index, endOfControl(text, index));
    // Mostly they follow each other as they did.
    let found = source.indexOf(asWritten, sourceAt);
    if (found < 0) found = source.indexOf(asWritten);
    if (found >= 0) {
      sourceAt = found;
      continue;
    }
    written.push(text.slice(at, index));
    at = index + tie.length;
  }
  return at > 0 ? [...written, text.slice(at)] : pieces;
}

const TIES = /<w\d*:(?:dataBinding|showingPlcHdr)(?:\s[^>]*)?\/>/g;

/** Where the control ends in which `start` lies; others may stand in it. */
function endOfControl(text: string, start: number): number {
  const tags = /<\/?w:sdt>/g;
  tags.lastIndex = start;
  let depth = 1;
  for (const { 0: tag, index } of text.matchAll(tags)) {
    depth += tag === "<w:sdt>" ? 1 : -1;
    if (depth === 0) return index;
  }
  return text.length;
}
