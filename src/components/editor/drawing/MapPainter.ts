import type { WorldMapPosition } from "../../../services/worldMapData";
import { countConnections } from "../graph/buildGraph";
import type { GraphView } from "../graph/GraphCanvas";
import type { MapLink, MapNote } from "../graph/mapNote";
import { NODE_WIDTH } from "../graph/noteSize";
import { type NoteLook, NotePainter, needsTag } from "./NotePainter";
import { NoteReveal } from "./NoteReveal";
import { type NameTag, placeNameTags } from "./nameTags";
import { drawnSize, isWithin } from "./noteRect";
import type { NoteStory } from "./noteStory";
import { paintLinkLabels } from "./paintLinkLabels";
import { paintHoveredLines, paintLinkExtras, paintLinkLines } from "./paintLinks";
import { RestingPicture } from "./RestingPicture";
import type { ScreenBox } from "./TakenRoom";

/** The note that is shown as selected: while it opens, is open, and closes. */
export interface OpenNote {
  id: string;
  progress: number;
  /** What it tells on the map. A character has a card instead. */
  story: NoteStory | null;
}

/** Below this a note that appears can't be seen yet. */
const FAINTEST = 0.01;

/** Draws the whole map, and knows which note lies where. */
export class MapPainter {
  hoveredId: string | null = null;
  open: OpenNote | null = null;
  private readonly reveal = new NoteReveal();
  private notes: readonly MapNote[] = [];
  private links: readonly MapLink[] = [];
  private notesByWeight: readonly MapNote[] = [];
  /** The names that are written larger than their notes, on all of the map. */
  private tags: ReadonlyMap<MapNote, NameTag> = new Map();
  /** The hovered note and those that are joined to it, which all show their names. */
  private near: ReadonlySet<MapNote> = new Set();
  private nearTags: ReadonlyMap<MapNote, NameTag> = new Map();
  private readonly notePainter: NotePainter;
  private readonly restingLines: RestingPicture;
  private readonly restingNotes: RestingPicture;
  /** Another object when the notes look different. */
  private style = {};

  constructor(private readonly context: CanvasRenderingContext2D) {
    this.notePainter = new NotePainter(context);
    this.restingLines = new RestingPicture(context);
    this.restingNotes = new RestingPicture(context);
  }

  show(notes: readonly MapNote[], links: readonly MapLink[]): void {
    this.notes = notes;
    if (!notes.some(({ id }) => id === this.hoveredId)) this.hoveredId = null;
    this.links = links;
    const weights = countConnections(
      links.map(({ source, target }) => ({ source: source.id, target: target.id })),
    );
    this.notesByWeight = notes.toSorted((a, b) => weights.get(b.id)! - weights.get(a.id)!);
    this.reveal.show(
      notes.map(({ id }) => id),
      performance.now(),
    );
  }

  /** What the analysis says of the notes, by id. */
  setTraits(traitsOf: (id: string) => readonly string[]): void {
    this.notePainter.setTraits(traitsOf);
    this.style = {};
  }

  setGround(isDark: boolean): void {
    this.notePainter.isGroundDark = isDark;
    this.style = {};
  }

  /** Texts are measured anew, since a font has been loaded. */
  forgetTexts(): void {
    this.notePainter.forgetTexts();
    this.style = {};
  }

  /** True while notes are still appearing. */
  paint(view: GraphView): boolean {
    const { notes, links, hoveredId, open } = this;
    const { zoom } = view;
    const now = performance.now();
    const revealedOf = (note: MapNote) => this.reveal.progressOf(note.id, now);
    this.near = this.notesNearHovered();
    this.nearTags = this.placeTags([...this.near], zoom);

    const isLive = (note: MapNote) =>
      this.near.has(note) || note.id === open?.id || revealedOf(note) < 1;
    const live = notes.filter(isLive);
    const resting = live.length ? notes.filter((note) => !isLive(note)) : notes;
    const key = [notes, links, this.style, hoveredId, open?.id, this.isBesideOpen];
    for (const { x, y, scale } of resting) key.push(x, y, scale);
    this.restingLines.paint(view, key, (context, part) =>
      paintLinkLines(context, links, hoveredId, part),
    );
    // Lines may be enlarged for a moment, but names keep their size.
    this.restingNotes.paint(view, [zoom, ...key], (context, part) =>
      this.paintResting(context, resting, part),
    );
    this.paintLive(live, view, revealedOf);
    return live.some((note) => revealedOf(note) < 1);
  }

  private placeTags(notes: readonly MapNote[], zoom: number): ReadonlyMap<MapNote, NameTag> {
    const small = notes.filter((note) => needsTag(note, zoom));
    return placeNameTags(small, zoom, (note) => this.notePainter.tagNameOf(note));
  }

  private paintResting(
    context: CanvasRenderingContext2D,
    notes: readonly MapNote[],
    view: GraphView,
  ): void {
    const { links, hoveredId, open } = this;
    this.notePainter.context = context;
    this.tags = this.placeTags(this.notesByWeight, view.zoom);
    if (hoveredId === null) {
      const boxes = this.notes.map((note) => this.boxOf(note, view.zoom, 0));
      const attention = { hoveredId, selectedId: open?.id ?? null, notes: boxes };
      paintLinkExtras(context, links, attention, view.zoom);
    }
    // Names lie above notes without.
    for (const hasTag of [false, true]) {
      for (const note of notes) {
        if (this.tags.has(note) === hasTag && isInView(note, view)) this.paintNote(note, view.zoom);
      }
    }
  }

  /** What the author looks at, and what is just appearing. */
  private paintLive(
    notes: readonly MapNote[],
    { zoom }: GraphView,
    revealedOf: (note: MapNote) => number,
  ): void {
    const { context, links, hoveredId, open } = this;
    this.notePainter.context = context;
    const attention = {
      hoveredId,
      selectedId: open?.id ?? null,
      notes: notes
        .filter((note) => this.brightnessOf(note) === 1)
        .map((note) => this.boxOf(note, zoom, this.openingOf(note))),
    };
    if (hoveredId !== null) {
      paintHoveredLines(context, links, hoveredId, zoom);
      paintLinkExtras(context, links, attention, zoom);
    }
    const isLifted = ({ id }: MapNote) => id === hoveredId || id === open?.id;
    for (const note of notes) {
      if (!isLifted(note)) this.paintNote(note, zoom, revealedOf(note));
    }
    // Above the other notes, but not above what the author is reading.
    paintLinkLabels(context, links, attention, zoom, this.notePainter.measure);
    for (const note of this.inPaintOrder(notes.filter(isLifted))) {
      this.paintNote(note, zoom, revealedOf(note));
    }
  }

  private paintNote(note: MapNote, zoom: number, revealed = 1): void {
    if (revealed <= FAINTEST) return;
    const look = this.lookOf(note, revealed);
    const tag = look.opening > 0 ? undefined : this.tagOf(note);
    if (tag) this.notePainter.paintNameTag(note, look, tag, zoom);
    else this.notePainter.paintNote(note, look, zoom);
  }

  findNote(position: WorldMapPosition, zoom: number): MapNote | null {
    return (
      this.inPaintOrder(this.notes).findLast((note) => {
        const tag = this.tagOf(note);
        const place = tag && { x: note.x + tag.dx / zoom, y: note.y + tag.dy / zoom };
        const isOnTag = tag && isWithin(position, place!, tag.width / zoom, tag.height / zoom);
        // As large as under the pointer, so that a note doesn't flicker when the pointer is at its edge.
        const size = drawnSize(note, { isLifted: true, opening: this.openingOf(note) }, zoom);
        return isOnTag || isWithin(position, note, size.width, size.height);
      }) ?? null
    );
  }

  private tagOf(note: MapNote): NameTag | undefined {
    return (this.near.has(note) ? this.nearTags : this.tags).get(note);
  }

  private boxOf(note: MapNote, zoom: number, opening: number): ScreenBox {
    const place = { x: note.x * zoom, y: note.y * zoom };
    const tag = this.tagOf(note);
    if (tag && !opening) {
      const { width, height, dx, dy } = tag;
      return { x: place.x + dx, y: place.y + dy, width, height };
    }
    const { width, height } = drawnSize(note, { isLifted: false, opening }, zoom);
    return { ...place, width: width * zoom, height: height * zoom };
  }

  private lookOf(note: MapNote, revealed: number): NoteLook {
    const isSelected = note.id === this.open?.id;
    return {
      isSelected,
      isLifted: isSelected || note.id === this.hoveredId,
      opening: this.openingOf(note),
      opacity: revealed * this.brightnessOf(note),
      story: isSelected ? this.open!.story : null,
    };
  }

  /** What the author isn't looking at steps back. */
  private brightnessOf(note: MapNote): number {
    if (note.id === this.open?.id) return 1;
    if (this.hoveredId !== null && !this.near.has(note)) return 0.25;
    return this.isBesideOpen ? 0.18 : 1;
  }

  private get isBesideOpen(): boolean {
    return (this.open?.progress ?? 0) > 0.05;
  }

  private openingOf({ id }: MapNote): number {
    return this.open?.id === id && this.open.story ? this.open.progress : 0;
  }

  /** Names lie above notes without, and what the author looks at above all. */
  private inPaintOrder(notes: readonly MapNote[]): readonly MapNote[] {
    const { hoveredId, open, tags, near } = this;
    const rank = (note: MapNote) =>
      [tags.has(note), near.has(note), note.id === hoveredId, note.id === open?.id].lastIndexOf(
        true,
      );
    return notes.toSorted((a, b) => rank(a) - rank(b));
  }

  /** The note under the pointer and those that are joined to it. */
  private notesNearHovered(): ReadonlySet<MapNote> {
    const { hoveredId } = this;
    const near = new Set<MapNote>();
    if (hoveredId === null) return near;
    for (const note of this.notes) if (note.id === hoveredId) near.add(note);
    for (const { source, target } of this.links) {
      if (source.id === hoveredId) near.add(target);
      if (target.id === hoveredId) near.add(source);
    }
    return near;
  }
}

/** A name may reach this far beyond its note, and so may a shadow. */
const REACH_PX = 80;

const isInView = ({ x, y, scale }: MapNote, { zoom, left, top, right, bottom }: GraphView) => {
  const reach = NODE_WIDTH * scale + REACH_PX / zoom;
  return x + reach > left && x - reach < right && y + reach > top && y - reach < bottom;
};
