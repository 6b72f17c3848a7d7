import type { WorldMapPosition } from "../../../services/worldMapData";
import { countConnections } from "../graph/buildGraph";
import type { GraphView } from "../graph/GraphCanvas";
import type { MapLink, MapNote } from "../graph/mapNote";
import { NODE_WIDTH } from "../graph/noteSize";
import { type NoteLook, NotePainter, TAG_ZOOM } from "./NotePainter";
import { NoteReveal } from "./NoteReveal";
import { type NameTag, placeNameTags } from "./nameTags";
import { isOnNote, isWithin } from "./noteRect";
import type { NoteStory } from "./noteStory";
import { paintLinkLabels } from "./paintLinkLabels";
import { paintLinkExtras, paintLinkLines } from "./paintLinks";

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
  /** The names that are written larger than their notes. */
  private tags: ReadonlyMap<MapNote, NameTag> = new Map();
  private readonly notePainter: NotePainter;

  constructor(private readonly context: CanvasRenderingContext2D) {
    this.notePainter = new NotePainter(context);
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
  }

  setGround(isDark: boolean): void {
    this.notePainter.isGroundDark = isDark;
  }

  /** Texts are measured anew, since a font has been loaded. */
  forgetTexts(): void {
    this.notePainter.forgetTexts();
  }

  /** True while notes are still appearing. */
  paint(view: GraphView): boolean {
    const { context, links, hoveredId, open } = this;
    const { measure } = this.notePainter;
    const attention = { hoveredId, selectedId: open?.id ?? null };
    paintLinkLines(context, links, hoveredId, view.zoom);
    paintLinkExtras(context, links, attention, view.zoom);

    const now = performance.now();
    const near = this.notesNearHovered();
    const byWeight = near ? [...near, ...this.notesByWeight] : this.notesByWeight;
    this.tags =
      view.zoom < TAG_ZOOM
        ? placeNameTags(byWeight, view.zoom, (note) => this.notePainter.tagNameOf(note))
        : new Map();
    let isAppearing = false;
    let hasLabels = false;
    for (const note of this.inPaintOrder()) {
      const revealed = this.reveal.progressOf(note.id, now);
      isAppearing ||= revealed < 1;
      const look = this.lookOf(note, revealed, near);
      if (revealed <= FAINTEST || (!look.opening && !isInView(note, view))) continue;
      if (look.isLifted && !hasLabels) {
        // Above the other notes, but not above what the author is reading.
        paintLinkLabels(context, links, attention, view.zoom, measure);
        hasLabels = true;
      }
      const tag = look.opening > 0 ? undefined : this.tags.get(note);
      if (tag) this.notePainter.paintNameTag(note, look, tag, view.zoom);
      else this.notePainter.paintNote(note, look, view.zoom);
    }
    return isAppearing;
  }

  findNote(position: WorldMapPosition, zoom: number): MapNote | null {
    return (
      this.inPaintOrder().findLast((note) => {
        const tag = this.tags.get(note);
        const isOnTag = tag && isWithin(position, note, tag.width / zoom, tag.height / zoom);
        return isOnTag || isOnNote(position, note, this.openingOf(note), zoom);
      }) ?? null
    );
  }

  private lookOf(note: MapNote, revealed: number, near: ReadonlySet<MapNote> | null): NoteLook {
    const isSelected = note.id === this.open?.id;
    const isDimmed = near !== null && !near.has(note) && !isSelected;
    const isBesideOpen = (this.open?.progress ?? 0) > 0.05 && !isSelected;
    return {
      isSelected,
      isLifted: isSelected || note.id === this.hoveredId,
      opening: this.openingOf(note),
      opacity: revealed * (isDimmed ? 0.25 : isBesideOpen ? 0.18 : 1),
      story: isSelected ? this.open!.story : null,
    };
  }

  private openingOf({ id }: MapNote): number {
    return this.open?.id === id && this.open.story ? this.open.progress : 0;
  }

  /** Names lie above notes without, and what the author looks at above all. */
  private inPaintOrder(): readonly MapNote[] {
    const { hoveredId, open, tags } = this;
    if (hoveredId === null && !open && !tags.size) return this.notes;
    const rank = (note: MapNote) =>
      note.id === open?.id ? 3 : note.id === hoveredId ? 2 : tags.has(note) ? 1 : 0;
    return this.notes.toSorted((a, b) => rank(a) - rank(b));
  }

  /** The note under the pointer and those that are joined to it; null when there is none. */
  private notesNearHovered(): ReadonlySet<MapNote> | null {
    if (this.hoveredId === null) return null;
    const near = new Set(this.notes.filter(({ id }) => id === this.hoveredId));
    for (const { source, target } of this.links) {
      if (source.id === this.hoveredId) near.add(target);
      if (target.id === this.hoveredId) near.add(source);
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
