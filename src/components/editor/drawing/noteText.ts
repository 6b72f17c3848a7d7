/** Canvases know no custom properties: the names speak in the book's voice, the rest in the program's. */
export const BOOK_FONT = '"Newsreader Variable", Georgia, serif';
export const UI_FONT = '"Hanken Grotesk Variable", system-ui, sans-serif';

export const DARK_TEXT = "#111827";
export const NOTE_TEXT = "#374151";
/** Quieter, and still easy to read on a note of any colour. */
export const QUIET_TEXT = "rgba(55, 65, 81, 0.9)";

/** How wide a text is in a font. What was measured once is remembered. */
export type MeasureText = (text: string, font: string) => number;

export function createTextMeasure(context: CanvasRenderingContext2D): MeasureText {
  const widthsByFont = new Map<string, Map<string, number>>();
  return (text, font) => {
    const widths = widthsByFont.get(font) ?? new Map<string, number>();
    widthsByFont.set(font, widths);
    let width = widths.get(text);
    if (width === undefined) {
      context.font = font;
      width = context.measureText(text).width;
      widths.set(text, width);
    }
    return width;
  };
}

type WidthOf = (text: string) => number;

/** The text, or as much of its beginning as fits with an ellipsis. */
export const shortenText = (text: string, maxWidth: number, widthOf: WidthOf): string =>
  widthOf(text) <= maxWidth ? text : breakOff(text, maxWidth, widthOf);

/** The text in lines that end between words or at a hyphen. A too wide word has a line to itself. */
export function wrapText(
  text: string,
  maxWidth: number,
  maxLines: number,
  widthOf: WidthOf,
): string[] {
  const lines: string[] = [];
  let line = "";
  for (const word of text.trim().match(/\S+?(-(?=\S)|\s+|$)/g) ?? []) {
    const longer = line + word;
    if (!line || widthOf(longer.trimEnd()) <= maxWidth) {
      line = longer;
    } else if (lines.length === maxLines - 1) {
      return [...lines, breakOff(line.trimEnd(), maxWidth, widthOf)];
    } else {
      lines.push(line.trimEnd());
      line = word;
    }
  }
  return line ? [...lines, line] : lines;
}

function breakOff(text: string, maxWidth: number, widthOf: WidthOf): string {
  let kept = text;
  while (kept && widthOf(`${kept}…`) > maxWidth) kept = kept.slice(0, -1);
  return `${kept}…`;
}
