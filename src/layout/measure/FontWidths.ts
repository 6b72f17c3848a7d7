/**
 * The widths of texts in one font. A book has a million words but only some thousand pairs of
 * characters, so it is these that are measured: a text is as wide as its characters go on, each
 * behind the one before it.
 */
export class FontWidths {
  private readonly measure: (text: string) => number;
  /** By the indexes of two plain characters: how far the second goes on. NaN: not known yet. */
  private readonly advances: Float64Array[] = new Array(PLAIN_COUNT);
  /** Of texts that are more than their pairs of characters. */
  private readonly wholeWidths = new Map<string, number>();

  constructor(measure: (text: string) => number) {
    this.measure = measure;
  }

  /** The width of the part of a text from `from` to `to`, by itself. */
  getWidth(text: string, from: number, to: number): number {
    let width = 0;
    let previous = NONE;
    for (let index = from; index < to; index++) {
      const char = plainIndex(text.charCodeAt(index));
      const isPartOfLigature = isLigatureLetter(previous) && isLigatureLetter(char);
      if (char < 0 || isPartOfLigature) return this.getWholeWidth(text.slice(from, to));
      width += this.getAdvance(previous, char);
      previous = char;
    }
    return width;
  }

  /** What the widths of both sides of `index` lack to the width of the whole; mostly below 0. */
  getKerning(text: string, index: number): number {
    const left = plainIndex(text.charCodeAt(index - 1));
    const right = plainIndex(text.charCodeAt(index));
    if (left < 0 || right < 0) return 0;
    return this.getAdvance(left, right) - this.getAdvance(NONE, right);
  }

  private getAdvance(previous: number, char: number): number {
    const advance = this.advances[previous]?.[char] ?? Number.NaN;
    return Number.isNaN(advance) ? this.measureAdvance(previous, char) : advance;
  }

  private measureAdvance(previous: number, char: number): number {
    const advance =
      previous === NONE
        ? this.measure(plainCharacter(char))
        : this.measure(plainCharacter(previous) + plainCharacter(char)) -
          this.getAdvance(NONE, previous);
    this.advances[previous] ??= new Float64Array(PLAIN_COUNT).fill(Number.NaN);
    this.advances[previous][char] = advance;
    return advance;
  }

  private getWholeWidth(text: string): number {
    let width = this.wholeWidths.get(text);
    if (width === undefined) {
      width = this.measure(text);
      this.wholeWidths.set(text, width);
    }
    return width;
  }
}

// Plain are the characters that simply stand side by side: Latin, Greek and Cyrillic letters, which
// have the lowest codes, and dashes, quotation marks and dots. Their indexes leave no gap.
const LETTER_COUNT = 0x590;
const FIRST_MARK = 0x2010;
const LAST_MARK = 0x2027;
const PLAIN_COUNT = LETTER_COUNT + LAST_MARK - FIRST_MARK + 1;

/** In place of the character before the first one: a code that no text has. */
const NONE = 0;

/** -1 for a character that is not plain. */
function plainIndex(code: number): number {
  if (code < LETTER_COUNT) return code;
  return code >= FIRST_MARK && code <= LAST_MARK ? code - FIRST_MARK + LETTER_COUNT : -1;
}

const plainCharacter = (index: number) =>
  String.fromCharCode(index < LETTER_COUNT ? index : index - LETTER_COUNT + FIRST_MARK);

/** f and t can join in threes, as in "office": more than a pair can tell. */
const isLigatureLetter = (index: number) => index === 0x66 || index === 0x74;
