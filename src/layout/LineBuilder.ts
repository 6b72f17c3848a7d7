import type { MeasuredLine } from "./blockMeasure";
import { type FloatingArea, getFloatingMargins } from "./floatingZones";
import type { ParagraphSpacing } from "./flowBlock";
import { calculateTypographyMetrics } from "./lineTypography";
import {
  DEFAULT_ASCENT_RATIO,
  DEFAULT_DESCENT_RATIO,
  DEFAULT_FONT_SIZE,
  type FontMetrics,
  getFontMetrics,
  ptToPx,
  type RunFontStyle,
} from "./textMetrics";

/** Pixels by which the content of a line may exceed its room. */
const WIDTH_TOLERANCE = 0.5;
/** Floating objects are looked for at this height, since a line's own is known only at its end. */
const ESTIMATED_LINE_HEIGHT = ptToPx(DEFAULT_FONT_SIZE);

/** What the lines of a paragraph have in common. Pixels. */
export interface LineSetting {
  firstLineWidth: number;
  bodyWidth: number;
  spacing?: ParagraphSpacing;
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
  private leftOffset = 0;
  private rightOffset = 0;
  private width = 0;
  private fontSize = DEFAULT_FONT_SIZE;
  private metrics: FontMetrics | undefined;
  private imageHeight = 0;

  constructor(setting: LineSetting) {
    this.setting = setting;
    this.openLine(0, 0, setting.firstLineWidth);
  }

  get isEmpty(): boolean {
    return this.width === 0;
  }

  isWiderThanLine(width: number): boolean {
    return width > this.room + WIDTH_TOLERANCE;
  }

  startLine(run: number, char: number): void {
    this.closeLine();
    this.openLine(run, char, this.setting.bodyWidth);
  }

  /** Starts a line at the given place if a piece of that width fits no more. */
  makeRoom(width: number, run: number, char: number, style?: RunFontStyle): void {
    const isFull = this.width + width > this.room + WIDTH_TOLERANCE;
    // A piece without width, such as half a character, never leaves the one before it.
    if (this.isEmpty || width === 0 || !isFull) return;
    this.startLine(run, char);
    if (style) this.recordFont(style);
  }

  /** The largest font of a line makes its height; the first one counts even below the default. */
  recordFont(style: RunFontStyle): void {
    const { fontSize = DEFAULT_FONT_SIZE } = style;
    if (this.metrics && fontSize <= this.fontSize) return;
    this.fontSize = fontSize;
    this.metrics = getFontMetrics(style);
  }

  /** Puts a piece on the line, which now ends at the given place. */
  add(width: number, run: number, char: number): void {
    this.width += width;
    this.toRun = run;
    this.toChar = char;
  }

  growTo(imageHeight: number): void {
    this.imageHeight = Math.max(this.imageHeight, imageHeight);
  }

  finish(): MeasuredLine[] {
    this.closeLine();
    return this.lines;
  }

  private openLine(run: number, char: number, width: number): void {
    const { floatingZones, paragraphYOffset } = this.setting;
    this.fromRun = this.toRun = run;
    this.fromChar = this.toChar = char;
    this.width = 0;
    this.fontSize = DEFAULT_FONT_SIZE;
    this.metrics = undefined;
    this.imageHeight = 0;
    const { leftMargin, rightMargin } = getFloatingMargins(
      this.top,
      ESTIMATED_LINE_HEIGHT,
      floatingZones,
      paragraphYOffset,
    );
    this.leftOffset = leftMargin;
    this.rightOffset = rightMargin;
    this.room = Math.max(1, width - leftMargin - rightMargin);
  }

  private closeLine(): void {
    const { fontSize, metrics, imageHeight } = this;
    const text = calculateTypographyMetrics(fontSize, this.setting.spacing, metrics);
    const isPicture = imageHeight > text.lineHeight;
    const line: MeasuredLine = {
      fromRun: this.fromRun,
      fromChar: this.fromChar,
      toRun: this.toRun,
      toChar: this.toChar,
      width: this.width,
      ascent: isPicture ? imageHeight * DEFAULT_ASCENT_RATIO : text.ascent,
      descent: isPicture ? imageHeight * DEFAULT_DESCENT_RATIO : text.descent,
      lineHeight: isPicture ? imageHeight : text.lineHeight,
    };
    if (this.leftOffset > 0) line.leftOffset = this.leftOffset;
    if (this.rightOffset > 0) line.rightOffset = this.rightOffset;
    this.lines.push(line);
    this.top += line.lineHeight;
  }
}
