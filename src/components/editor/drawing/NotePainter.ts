import type { MapNote } from "../graph/mapNote";
import { NODE_BORDER_COLORS, NODE_COLORS, type NodeType } from "../graph/nodeTypes";
import { NODE_HEIGHT, NODE_WIDTH } from "../graph/noteSize";
import { drawExpandedNote } from "./drawExpandedNote";
import { createTagName, type NameTag, TAG_LINE_HEIGHT, type TagName } from "./nameTags";
import { createNoteFace, type NoteFace, PREVIEW_FONT, TITLE_FONT } from "./noteFace";
import { type NoteState, noteFactor, readingFactor } from "./noteRect";
import { drawNoteShadow } from "./noteShadow";
import type { NoteStory } from "./noteStory";
import { createTextMeasure, DARK_TEXT, type MeasureText, NOTE_TEXT, QUIET_TEXT } from "./noteText";

export interface NoteLook extends NoteState {
  isSelected: boolean;
  /** Of the note itself. What is written on it can always be read. */
  opacity: number;
  /** What it tells when it is open. */
  story: NoteStory | null;
}

const CORNER = 4;
const LINE_HEIGHT = 15;

/** Seen from further away, the names are written larger as far as the note has room. */
const LEGIBLE_ZOOM = 1;

const TAG_ZOOM = 0.65;

/** Whether a note is too small on the screen for its name, which then lies above it on a tag. */
export const needsTag = ({ scale }: MapNote, zoom: number) => Math.min(1, scale) * zoom < TAG_ZOOM;

/** A note that is narrower on the screen needs no corners and no shadow. */
const SPECK_PX = 36;

const isFaint = ({ opacity }: NoteLook) => opacity < 0.5;
const FAINT_TEXT_OPACITY = 0.5;
const LIGHT_TEXT = "rgba(255, 255, 255, 0.75)";

/** Draws notes, and remembers what would be worked out anew for each frame. */
export class NotePainter {
  measure: MeasureText;
  /** What is written on a faint note must be read on the ground behind it. */
  isGroundDark = false;
  private traitsOf: (id: string) => readonly string[] = () => [];
  private readonly gradients = new Map<NodeType, CanvasGradient>();
  private faces = new WeakMap<MapNote, { face: NoteFace; width: number }>();
  private readonly tagNames = new Map<string, TagName>();

  constructor(public context: CanvasRenderingContext2D) {
    this.measure = createTextMeasure(context);
  }

  setTraits(traitsOf: (id: string) => readonly string[]): void {
    this.traitsOf = traitsOf;
    this.faces = new WeakMap();
  }

  forgetTexts(): void {
    this.measure = createTextMeasure(this.context);
    this.faces = new WeakMap();
    this.tagNames.clear();
  }

  paintNote(note: MapNote, look: NoteLook, zoom: number): void {
    const { context } = this;
    const factor = noteFactor(note, look);
    const width = NODE_WIDTH * factor;
    const height = NODE_HEIGHT * factor;
    if (width * zoom < SPECK_PX && !look.isLifted) {
      context.globalAlpha = look.opacity;
      context.fillStyle = NODE_BORDER_COLORS[note.type];
      context.fillRect(note.x - width / 2, note.y - height / 2, width, height);
      context.globalAlpha = 1;
      return;
    }
    const enlarged = readingFactor(look.opening, zoom);
    context.save();
    context.translate(note.x, note.y);
    context.scale(enlarged, enlarged);
    this.drawBody(note.type, look, width, height);
    if (look.story && look.opening > 0) this.drawStory(look.story, width, height);
    else if (!needsTag(note, zoom)) this.drawFace(note, look, width, height, zoom);
    context.restore();
  }

  tagNameOf({ name }: MapNote): TagName {
    const known = this.tagNames.get(name) ?? createTagName(name, this.measure);
    this.tagNames.set(name, known);
    return known;
  }

  /** Seen from afar, a note may be larger than it is, for the sake of its name. */
  paintNameTag(note: MapNote, look: NoteLook, tag: NameTag, zoom: number): void {
    const { context } = this;
    context.save();
    context.translate(note.x + tag.dx / zoom, note.y + tag.dy / zoom);
    context.scale(1 / zoom, 1 / zoom);
    this.drawBody(note.type, look, tag.width, tag.height);
    context.globalAlpha = isFaint(look) ? FAINT_TEXT_OPACITY : 1;
    context.font = TITLE_FONT;
    context.fillStyle = this.inkFor(look, DARK_TEXT);
    context.textAlign = "center";
    context.textBaseline = "middle";
    const { lines, scale } = tag;
    context.scale(scale, scale);
    lines.forEach((line, index) => {
      context.fillText(line, 0, (index - (lines.length - 1) / 2) * TAG_LINE_HEIGHT + 1);
    });
    context.restore();
  }

  /** Around the origin. */
  private drawBody(type: NodeType, look: NoteLook, width: number, height: number): void {
    const { context } = this;
    const scaleX = width / NODE_WIDTH;
    const scaleY = height / NODE_HEIGHT;
    context.globalAlpha = look.opacity;
    context.save();
    context.scale(scaleX, scaleY);
    drawNoteShadow(context, look);
    context.beginPath();
    context.roundRect(-NODE_WIDTH / 2, -NODE_HEIGHT / 2, NODE_WIDTH, NODE_HEIGHT, {
      x: CORNER / scaleX,
      y: CORNER / scaleY,
    });
    context.fillStyle = this.gradientOf(type);
    context.fill();
    context.restore();
    // The outline of the same path, which doesn't grow with the note.
    context.strokeStyle = NODE_BORDER_COLORS[type];
    context.lineWidth = (look.isLifted ? 2 : 1.5) + 0.5 * look.opening;
    context.stroke();
  }

  private gradientOf(type: NodeType): CanvasGradient {
    let gradient = this.gradients.get(type);
    if (!gradient) {
      gradient = this.context.createLinearGradient(0, -NODE_HEIGHT / 2, 0, NODE_HEIGHT / 2);
      gradient.addColorStop(0, NODE_COLORS[type]);
      gradient.addColorStop(1, NODE_BORDER_COLORS[type]);
      this.gradients.set(type, gradient);
    }
    return gradient;
  }

  private drawStory(story: NoteStory, width: number, height: number): void {
    const { context } = this;
    const rect = { left: -width / 2, top: -height / 2, width, height };
    // While the note still grows, its texts already have their size.
    context.beginPath();
    context.rect(rect.left, rect.top, width, height);
    context.clip();
    context.globalAlpha = 1;
    drawExpandedNote(context, rect, story, this.measure);
  }

  private drawFace(
    note: MapNote,
    look: NoteLook,
    width: number,
    height: number,
    zoom: number,
  ): void {
    const { context } = this;
    const textFactor = Math.max(1, note.scale, Math.round((LEGIBLE_ZOOM / zoom) * 8) / 8);
    const { title, preview } = this.faceOf(note, width / textFactor);
    context.scale(textFactor, textFactor);
    context.globalAlpha = 1;
    context.textAlign = "center";
    context.textBaseline = "top";
    context.font = TITLE_FONT;
    context.fillStyle = this.inkFor(look, NOTE_TEXT);
    let y = -height / 2 / textFactor + 12;
    for (const line of title) {
      context.fillText(line, 0, y);
      y += LINE_HEIGHT;
    }
    if (look.isSelected) return;
    context.font = PREVIEW_FONT;
    context.fillStyle = this.inkFor(look, QUIET_TEXT);
    context.fillText(preview, 0, y + 4);
  }

  private inkFor(look: NoteLook, ink: string): string {
    return this.isGroundDark && isFaint(look) ? LIGHT_TEXT : ink;
  }

  private faceOf(note: MapNote, width: number): NoteFace {
    const known = this.faces.get(note);
    if (known?.width === width) return known.face;
    const face = createNoteFace(note, this.traitsOf(note.id), width, this.measure);
    this.faces.set(note, { face, width });
    return face;
  }
}
