/*
 * Paints the content of an opened note in one pass from top to bottom. The small writing helpers
 * share one running height, y: title, type and rule sit at fixed distances from the top, then
 * role, traits and texts push it down as they are present. Longer texts are cut to the lines that
 * still fit above the footer, which has a fixed place and comes last. Alignment set on the context
 * carries over from step to step, so the order of the calls matters.
 */
import type { NoteStory } from "./noteStory";
import {
  BOOK_FONT,
  DARK_TEXT,
  type MeasureText,
  NOTE_TEXT,
  QUIET_TEXT,
  shortenText,
  UI_FONT,
  wrapText,
} from "./noteText";

/** In the map's units. */
export interface NoteRect {
  left: number;
  top: number;
  width: number;
  height: number;
}

const EXPANDED_MARGIN = 14;
const FOOTER_HEIGHT = 22;
const SHOWN_TRAITS = 4;
const TRAIT_LENGTH = 18;

const ROLE_FONT = `italic 600 11px ${UI_FONT}`;
const TRAIT_FONT = `500 9px ${UI_FONT}`;
const SIGNIFICANCE_FONT = `italic 500 9.5px ${UI_FONT}`;
const TEXT_STYLES = {
  description: { font: `400 10.5px ${UI_FONT}`, color: NOTE_TEXT, maxLines: 4 },
  mentions: { font: `italic 400 10.5px ${UI_FONT}`, color: QUIET_TEXT, maxLines: 3 },
  none: { font: `italic 400 10.5px ${UI_FONT}`, color: QUIET_TEXT, maxLines: 3 },
};

/** Writes the story on an opened note, from the top down as far as there is room above the footer. */
export function drawExpandedNote(
  context: CanvasRenderingContext2D,
  rect: NoteRect,
  story: NoteStory,
  measure: MeasureText,
): void {
  const left = rect.left + EXPANDED_MARGIN;
  const right = rect.left + rect.width - EXPANDED_MARGIN;
  const top = rect.top + EXPANDED_MARGIN;
  const bottom = rect.top + rect.height - FOOTER_HEIGHT;
  const width = right - left;
  let y = top;

  context.textAlign = "left";
  context.textBaseline = "top";
  // Sets the font on every call, because a measurer like the one from createTextMeasure changes
  // the context's font when it meets a new text. It reads y but leaves moving it to the caller.
  const write = (text: string, font: string, color: string, x = left) => {
    context.font = font;
    context.fillStyle = color;
    context.fillText(text, x, y);
  };
  const writeLines = (text: string, font: string, color: string, size: number, most: number) => {
    const lineHeight = size * 1.3;
    // With 40 units left and a size of 10.5, a line takes 13.65, so two lines are written even
    // where four are allowed.
    const room = Math.min(most, Math.floor((bottom - y) / lineHeight));
    // wrapText compares its line count with the limit minus one, which a limit of 0 or less never
    // matches: without this return the whole text would run on over the footer.
    if (room < 1) return;
    for (const line of wrapText(text, width, room, (part) => measure(part, font))) {
      write(line, font, color);
      y += lineHeight;
    }
  };
  const rule = (opacity: number) => {
    context.fillStyle = `rgba(0, 0, 0, ${opacity})`;
    context.fillRect(left, y, width, 1);
  };

  const titleFont = `700 15px ${BOOK_FONT}`;
  write(
    shortenText(story.name, width - 30, (text) => measure(text, titleFont)),
    titleFont,
    DARK_TEXT,
  );
  drawCloseMark(context, right - 9, top + 10);
  y = top + 18;
  write(story.type.toUpperCase(), `500 10px ${UI_FONT}`, QUIET_TEXT);
  y = top + 34;
  rule(0.12);
  y = top + 40;

  if (story.role) {
    const role = shortenText(story.role, width, (text) => measure(text, ROLE_FONT));
    write(role, ROLE_FONT, QUIET_TEXT);
    y += 18.85;
  }
  if (story.traits.length) {
    drawTraits(context, story.traits, { left, right, top: y }, measure);
    y += 19;
  }
  const { font, color, maxLines } = TEXT_STYLES[story.source];
  writeLines(story.text, font, color, 10.5, maxLines);
  y += 8;
  // After the 5 units below the rule more than 15 remain, enough for at least one line of 12.35,
  // so the rule never stands there without room for text.
  if (story.significance && y + 20 < bottom) {
    rule(0.08);
    y += 5;
    writeLines(story.significance, SIGNIFICANCE_FONT, QUIET_TEXT, 9.5, 2);
  }
  drawFooter(context, story.connectionCount, right, rect.top + rect.height - 8);
}

function drawCloseMark(context: CanvasRenderingContext2D, x: number, y: number): void {
  context.font = `500 19.8px ${UI_FONT}`;
  context.fillStyle = QUIET_TEXT;
  context.textAlign = "center";
  context.textBaseline = "middle";
  context.fillText("×", x, y);
  // The writing that follows, pills included, counts on left and top alignment.
  context.textAlign = "left";
  context.textBaseline = "top";
}

/** Pills in one row; what has no room there is left out, and the last pill counts what never had any. */
function drawTraits(
  context: CanvasRenderingContext2D,
  traits: readonly string[],
  { left, right, top }: { left: number; right: number; top: number },
  measure: MeasureText,
): void {
  let x = left;
  const drawPill = (text: string, [fill, line]: readonly [number, number]) => {
    const width = measure(text, TRAIT_FONT) + 12;
    if (x + width > right) return false;
    context.beginPath();
    context.roundRect(x, top, width, 13, 6.5);
    context.fillStyle = `rgba(255, 255, 255, ${fill})`;
    context.fill();
    context.strokeStyle = `rgba(0, 0, 0, ${line})`;
    context.lineWidth = 1;
    context.stroke();
    context.font = TRAIT_FONT;
    context.fillStyle = QUIET_TEXT;
    context.fillText(text, x + 6, top + 2);
    x += width + 4;
    return true;
  };
  // `every` stops at the first pill that does not fit, so no shorter trait further on slips into
  // its place. A trait of 19 characters becomes 17 and an ellipsis; one of 18 stays whole.
  traits
    .slice(0, SHOWN_TRAITS)
    .map((trait) => (trait.length > TRAIT_LENGTH ? `${trait.slice(0, TRAIT_LENGTH - 1)}…` : trait))
    .every((trait) => drawPill(trait, [0.55, 0.12]));
  if (traits.length > SHOWN_TRAITS) {
    drawPill(`+${traits.length - SHOWN_TRAITS}`, [0.35, 0.08]);
  }
}

function drawFooter(
  context: CanvasRenderingContext2D,
  count: number,
  right: number,
  bottom: number,
): void {
  // Six connections or more are HIGH, three to five MEDIUM, and fewer LOW.
  const relevance = count > 5 ? "HIGH" : count > 2 ? "MEDIUM" : "LOW";
  context.font = `600 9.5px ${UI_FONT}`;
  context.fillStyle = QUIET_TEXT;
  context.textAlign = "right";
  context.textBaseline = "bottom";
  context.fillText(`${count} CONNECTION${count === 1 ? "" : "S"}  ·  ${relevance}`, right, bottom);
}
