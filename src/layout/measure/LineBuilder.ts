import { ptToPx } from "../../model/units";
import { type FloatingArea, getFloatingMargins } from "../flow/floatingZones";
import type { ParagraphSpacing } from "../flow/flowBlock";
import { DEFAULT_FONT_SIZE } from "../flow/flowBlock";
import type { MeasuredLine } from "./blockMeasure";
import { calculateTypographyMetrics } from "./lineTypography";
import { getFontMetrics, type RunFontStyle } from "./textMetrics";

/** Pixels by which the content of a line may exceed its room. */
const WIDTH_TOLERANCE = 0.5;
/** Floating objects are looked for at this height, since a line's own is known only at its end. */
const ESTIMATED_LINE_HEIGHT = ptToPx(DEFAULT_FONT_SIZE);

/** Pixels. Text does not squeeze itself into less room beside an object, it goes on below. */
const MIN_ROOM_BESIDE = 48;

/** What the lines of a paragraph have in common. Pixels. */
export interface LineSetting {
  firstLineWidth: number;
  bodyWidth: number;
  spacing?: ParagraphSpacing;
  /** Of lines without text. */
  font: RunFontStyle;
  floatingZones?: readonly FloatingArea[];
  /** From the origin of the zones to the top of the paragraph. */
  paragraphYOffset?: number;
}

/**
 * Fills the lines of one paragraph. A place in it is the index of a run and an offset in that run,
 * which for anything but text is 0 before it and 1 behind it.
 */
export class LineBuilder {
  private readonly lines: MeasuredLine[] = [];
  private readonly setting: LineSetting;
  /** Of the current line, as all that follows. */
  private top = 0;
  private fromRun = 0;
  private fromChar = 0;
  private toRun = 0;
  private toChar = 0;
  private room = 0;
  private spaceAbove = 0;
  private leftOffset = 0;
  private rightOffset = 0;
  private filled = 0;
  private font: RunFontStyle | undefined;
  private textHeight = 0;
  private imageHeight = 0;
  private blockHeight = 0;

  constructor(setting: LineSetting) {
    this.setting = setting;
    this.openLine(0, 0, setting.firstLineWidth);
  }

  get isFirstLine(): boolean {
    return this.lines.length === 0;
  }

  /** Pixels that are taken already. */
  get width(): number {
    return this.filled;
  }

  isWiderThanLine(width: number): boolean {
    return width > this.room + WIDTH_TOLERANCE;
  }

  hasRoom(width: number): boolean {
    // A piece without width, such as half a character, never leaves the one before it.
    return width <= 0 || !this.isWiderThanLine(this.filled + width);
  }

  startLine(run: number, char: number): void {
    this.closeLine();
    this.openLine(run, char, this.setting.bodyWidth);
  }

  /** Starts a line at the given place if a piece of that width fits no more. */
  makeRoom(width: number, run: number, char: number, style?: RunFontStyle): void {
    if (this.filled === 0 || this.hasRoom(width)) return;
    this.startLine(run, char);
    if (style) this.recordFont(style);
  }

  /** The font with the highest lines makes the height of its line. */
  recordFont(style: RunFontStyle): void {
    const { fontSize = DEFAULT_FONT_SIZE } = style;
    const height = ptToPx(fontSize) * getFontMetrics(style).singleLineRatio;
    if (height <= this.textHeight) return;
    this.textHeight = height;
    this.font = style;
  }

  /** Puts a piece on the line, which now ends at the given place. */
  add(width: number, run: number, char: number): void {
    this.filled += width;
    this.toRun = run;
    this.toChar = char;
  }

  /** Makes room for a picture that stands in the text. */
  growTo(imageHeight: number): void {
    this.imageHeight = Math.max(this.imageHeight, imageHeight);
  }

  /** Gives the line to a picture that stands between the lines of text. */
  fillWith(blockHeight: number): void {
    this.blockHeight = blockHeight;
  }

  finish(): MeasuredLine[] {
    this.closeLine();
    return this.lines;
  }

  private openLine(run: number, char: number, width: number): void {
    const { floatingZones, paragraphYOffset } = this.setting;
    this.fromRun = this.toRun = run;
    this.fromChar = this.toChar = char;
    this.filled = 0;
    this.font = undefined;
    this.textHeight = this.imageHeight = this.blockHeight = 0;
    const findMargins = (y: number) =>
      getFloatingMargins(y, ESTIMATED_LINE_HEIGHT, floatingZones, paragraphYOffset);
    let y = this.top;
    let margins = findMargins(y);
    let room = width - margins.leftMargin - margins.rightMargin;
    while (room < Math.min(width, MIN_ROOM_BESIDE)) {
      y = margins.nextY;
      margins = findMargins(y);
      room = width - margins.leftMargin - margins.rightMargin;
    }
    this.spaceAbove = y - this.top;
    this.leftOffset = margins.leftMargin;
    this.rightOffset = margins.rightMargin;
    this.room = Math.max(1, room);
  }

  private closeLine(): void {
    const line: MeasuredLine = {
      fromRun: this.fromRun,
      fromChar: this.fromChar,
      toRun: this.toRun,
      toChar: this.toChar,
      width: this.filled,
      ...this.measureHeight(),
    };
    if (this.spaceAbove > 0) {
      line.spaceAbove = this.spaceAbove;
      line.lineHeight += this.spaceAbove;
    }
    if (this.leftOffset > 0) line.leftOffset = this.leftOffset;
    if (this.rightOffset > 0) line.rightOffset = this.rightOffset;
    this.lines.push(line);
    this.top += line.lineHeight;
  }

  private measureHeight() {
    const { blockHeight, imageHeight, font = this.setting.font } = this;
    if (blockHeight > 0) return { ascent: blockHeight, descent: 0, lineHeight: blockHeight };
    const { fontSize = DEFAULT_FONT_SIZE } = font;
    const text = calculateTypographyMetrics(fontSize, this.setting.spacing, getFontMetrics(font));
    // A picture stands on the line on which the letters stand; alone, it has nothing below it.
    const below = this.font ? text.descent + (text.spaceBelow ?? 0) : 0;
    if (imageHeight === 0 || imageHeight + below <= text.lineHeight) return text;
    const picture = { ascent: imageHeight, descent: text.descent, lineHeight: imageHeight + below };
    return this.font ? { ...text, ...picture } : picture;
  }
}
