import { ptToPx } from "../../model/units";
import { type FloatingArea, getFloatingMargins } from "../flow/floatingZones";
import type { ImageFlowRun, ParagraphSpacing } from "../flow/flowBlock";
import { DEFAULT_FONT_SIZE } from "../flow/flowBlock";
import type { MeasuredLine } from "./blockMeasure";
import { calculateTypographyMetrics } from "./lineTypography";
import { getFontMetrics, type RunFontStyle } from "./textMetrics";

/** Pixels by which the content of a line may exceed its room, in print too. */
export const WIDTH_TOLERANCE = 0.1;

/** Pixels. Text does not squeeze itself into less room beside an object, it goes on below. */
const MIN_ROOM_BESIDE = 48;
/** The same for an object in the middle: short lines on both sides are hard to read. */
export const MIN_ROOM_AROUND = 96;

/** Between floating objects; the offsets count from where the line would begin and end without them. */
interface LineRoom {
  leftOffset: number;
  rightOffset: number;
  room: number;
}

type PictureSize = Pick<ImageFlowRun, "width" | "height">;

const NO_PICTURE: PictureSize = { width: 0, height: 0 };

/** What the lines of a paragraph have in common. Pixels. */
export interface LineSetting {
  /** Its index, when it is not that of the paragraph. */
  firstRun?: number;
  firstLineWidth: number;
  bodyWidth: number;
  /** Where the lines begin, from the left edge of the column. */
  firstLineStart?: number;
  bodyStart?: number;
  spacing?: ParagraphSpacing;
  /** Of lines without text. */
  font: RunFontStyle;
  /** How wide letters are here over how wide they are in print. */
  drawnShare: number;
  floatingZones?: readonly FloatingArea[];
  /** From the origin of the zones to the top of the paragraph. */
  paragraphYOffset?: number;
}

/**
 * Fills the lines of one paragraph. A place in it is the index of a run and an offset in that run,
 * which for anything but text is 0 before it and 1 behind it.
 */
export class LineBuilder {
  /** Those that are full. */
  readonly lines: MeasuredLine[] = [];
  private readonly setting: LineSetting;
  /** Floating objects are looked for at this height, since a line's own is known only at its end. */
  private readonly usualHeight: number;
  /** Whether a line is full that holds more than a picture: the first of these has its own indent. */
  private hasText = false;
  /** Of the current line, as all that follows. */
  private top = 0;
  private fromRun = 0;
  private fromChar = 0;
  private toRun = 0;
  private toChar = 0;
  private room = 0;
  /** Letters that are drawn smaller than in print must not fill all of the room. */
  private usableShare = 1;
  private spaceAbove = 0;
  /** On the other side of an object in the middle. */
  private otherSide: LineRoom | undefined;
  private leftOffset = 0;
  private rightOffset = 0;
  private filled = 0;
  private font: RunFontStyle | undefined;
  private textHeight = 0;
  private imageHeight = 0;
  private blockHeight = 0;

  constructor(setting: LineSetting) {
    this.setting = setting;
    const { fontSize = DEFAULT_FONT_SIZE } = setting.font;
    this.usualHeight = ptToPx(fontSize) * getFontMetrics(setting.font).singleLineRatio;
    this.openLine(setting.firstRun ?? 0, 0, setting.firstLineWidth);
  }

  /** Where the text of the current line begins, in pixels from the edge of the column. */
  get start(): number {
    const { firstLineStart = 0, bodyStart = 0 } = this.setting;
    return this.hasText ? bodyStart : firstLineStart;
  }

  private get lineWidth(): number {
    const { firstLineWidth, bodyWidth } = this.setting;
    return this.hasText ? bodyWidth : firstLineWidth;
  }

  /** Pixels that are taken already. */
  get width(): number {
    return this.filled;
  }

  isWiderThanLine(width: number): boolean {
    return width > this.room * this.usableShare + WIDTH_TOLERANCE;
  }

  hasRoom(width: number): boolean {
    // A piece without width, such as half a character, never leaves the one before it.
    return width <= 0 || !this.isWiderThanLine(this.filled + width);
  }

  startLine(run: number, char: number): void {
    const { otherSide } = this;
    const { lineHeight, spaceAbove = 0 } = this.closeLine();
    if (otherSide) {
      this.beginAt(run, char, otherSide);
      this.spaceAbove = Math.max(spaceAbove, 0) - lineHeight;
    } else this.openLine(run, char, this.lineWidth);
  }

  /** Starts a line below all that stands at the height of the current one. */
  breakLine(run: number, char: number): void {
    this.otherSide = undefined;
    this.startLine(run, char);
  }

  /** Starts a line at the given place if a piece of that width fits no more. */
  makeRoom(width: number, run: number, char: number, style?: RunFontStyle): void {
    if (this.filled === 0 || this.hasRoom(width)) return;
    this.startLine(run, char);
    if (style) this.recordFont(style);
  }

  /** Leaves the height of floating objects if they take the room of a picture that begins the line. */
  makeRoomForPicture(picture: PictureSize): void {
    if (this.filled > 0 || !this.setting.floatingZones?.length) return;
    this.openLine(this.fromRun, this.fromChar, this.lineWidth, picture);
  }

  /** The font with the highest lines makes the height of its line. */
  recordFont(style: RunFontStyle): void {
    const { fontSize = DEFAULT_FONT_SIZE } = style;
    const height = ptToPx(fontSize) * getFontMetrics(style).singleLineRatio;
    if (height <= this.textHeight) return;
    this.textHeight = height;
    this.font = style;
  }

  /** Lets a tab or a picture end at the very edge of the line, or at a tab stop beyond it. */
  reachTo(width: number): void {
    this.room = Math.max(this.room, width);
    this.usableShare = 1;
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

  private openLine(run: number, char: number, width: number, picture = NO_PICTURE): void {
    let y = this.top;
    let found = this.findRooms(y, width, picture);
    while (!found.rooms[0]) {
      y = found.nextY;
      found = this.findRooms(y, width, picture);
    }
    this.beginAt(run, char, found.rooms[0]);
    this.spaceAbove = y - this.top;
    this.otherSide = found.rooms[1];
  }

  /** Where there is room for text at this height: mostly one stretch, two around an object. */
  private findRooms(
    y: number,
    width: number,
    picture: PictureSize,
  ): { rooms: LineRoom[]; nextY: number } {
    const { floatingZones, paragraphYOffset, bodyStart = 0 } = this.setting;
    const { leftMargin, rightMargin, middle, nextY } = getFloatingMargins(
      y,
      Math.max(this.usualHeight, picture.height),
      floatingZones,
      paragraphYOffset,
    );
    const whole = {
      leftOffset: leftMargin,
      rightOffset: rightMargin,
      room: width - leftMargin - rightMargin,
    };
    if (!middle) {
      const least = Math.min(width, Math.max(MIN_ROOM_BESIDE, picture.width));
      return { rooms: whole.room < least ? [] : [whole], nextY };
    }

    const { start } = this;
    const end = start + width;
    const left = middle.left - start - leftMargin;
    const right = end - rightMargin - middle.right;
    const rooms: LineRoom[] = [];
    const least = Math.max(MIN_ROOM_AROUND, picture.width);
    if (left >= least) {
      rooms.push({ leftOffset: leftMargin, rightOffset: end - middle.left, room: left });
    }
    if (right >= least) {
      const origin = rooms.length > 0 ? bodyStart : start;
      rooms.push({ leftOffset: middle.right - origin, rightOffset: rightMargin, room: right });
    }
    return { rooms, nextY };
  }

  private beginAt(run: number, char: number, { leftOffset, rightOffset, room }: LineRoom): void {
    this.fromRun = this.toRun = run;
    this.fromChar = this.toChar = char;
    this.filled = 0;
    this.font = undefined;
    this.textHeight = this.imageHeight = this.blockHeight = 0;
    this.otherSide = undefined;
    this.leftOffset = leftOffset;
    this.rightOffset = rightOffset;
    this.room = Math.max(1, room);
    this.usableShare = this.setting.drawnShare;
  }

  private closeLine(): MeasuredLine {
    const line: MeasuredLine = {
      fromRun: this.fromRun,
      fromChar: this.fromChar,
      toRun: this.toRun,
      toChar: this.toChar,
      width: this.filled,
      ...this.measureHeight(),
    };
    if (this.spaceAbove !== 0) {
      line.spaceAbove = this.spaceAbove;
      line.lineHeight = Math.max(0, line.lineHeight + this.spaceAbove);
    }
    if (this.leftOffset > 0) line.leftOffset = this.leftOffset;
    if (this.rightOffset > 0) line.rightOffset = this.rightOffset;
    this.lines.push(line);
    if (this.blockHeight === 0) this.hasText = true;
    this.top += line.lineHeight;
    return line;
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
