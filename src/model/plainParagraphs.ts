/**
 * The paragraphs of a plain text. Where most lines follow one another directly, each is a paragraph and an empty one
 * parts two scenes; elsewhere one empty line only parts two paragraphs.
 */
export function plainParagraphs(text: string): string[] {
  const lines = text.replace(/(?<![\r\n\f])[\r\n\f]+$/, "").split(/\r\n|[\r\n\f]/);
  const isEmpty = (index: number) => !lines[index]?.trim();
  const written = [...lines.keys()].filter((index) => index > 0 && !isEmpty(index));
  const parted = written.filter((index) => isEmpty(index - 1));
  return written.length > 2 * parted.length
    ? lines
    : lines.filter((_line, index) => !isEmpty(index) || isEmpty(index - 1));
}
