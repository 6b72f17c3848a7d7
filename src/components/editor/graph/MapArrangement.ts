import type {
  WorldMapCamera,
  WorldMapData,
  WorldMapPosition,
} from "../../../services/worldMapData";
import { readNumber } from "../readValues";
import type { GraphNode, StoryGraph } from "./buildGraph";
import { computeFitTransform } from "./computeFitTransform";
import type { GraphArea, GraphCanvas } from "./GraphCanvas";
import { configureGraphForces, configureJoiningForces } from "./graphForces";
import { layoutNodesByType } from "./layoutNodesByType";
import type { MapLink, MapNote } from "./mapNote";
import type { StoryLink, StoryNode } from "./readStory";

/** Takes where every note stays, by id, and the camera once there is one. */
export type SavePositions = (
  positions: Record<string, WorldMapPosition>,
  camera?: WorldMapCamera,
) => void;

const CENTERING_MS = 320;

/** Seen from afar, a name reaches this far beyond its note. */
const NAME_REACH_PX = 24;

/** The least area for which notes are grouped. */
const LEAST_WIDTH = 640;
const LEAST_HEIGHT = 420;

/**
 * Where the notes lie and what is seen of them. Notes that the author has put somewhere, and those
 * that have found their place, are pinned and stay there.
 */
export class MapArrangement {
  /** By id, also of notes that are hidden now. */
  private readonly pinnedPositions: Map<string, WorldMapPosition>;
  private readonly lastPositions = new Map<string, WorldMapPosition>();
  private viewTransform: WorldMapCamera | undefined;
  private area: GraphArea = { width: 0, height: 0, inset: 0 };
  private linkedNodes: readonly StoryNode[] = [];
  private scaleOf: (id: string) => number = () => 1;
  /** Nothing was ever arranged: the map begins with the notes in groups. */
  private isFirstLayoutDue: boolean;
  /** When the layout comes to rest, all of it shall be in view. */
  private isLaidOutAnew = false;
  private isMovedByMap = false;
  private isMovedByAuthor = false;
  private isFirstMove = true;

  constructor(
    private readonly canvas: GraphCanvas,
    saved: Pick<WorldMapData, "nodePositions" | "viewTransform">,
    private readonly onSave: SavePositions,
  ) {
    const positions = Object.entries(saved.nodePositions ?? {});
    this.pinnedPositions = new Map(positions.filter(([, place]) => isPlace(place)));
    this.viewTransform = saved.viewTransform;
    this.isFirstLayoutDue = this.pinnedPositions.size === 0;
  }

  setCamera(camera: WorldMapCamera): void {
    this.viewTransform = camera;
  }

  /** Who sees all notes goes on seeing them, and everybody does at first. */
  setArea(area: GraphArea): void {
    const isFirst = !this.area.width;
    const showedAll = isFirst || this.showsAll();
    this.area = area;
    this.canvas.setArea(area);
    if (isFirst && area.width) this.restoreZoom();
    this.layOutFirst();
    if (showedAll && !this.showsAll()) this.byMap(() => this.fit(this.pinnedPositions.values()));
  }

  /** Notes keep their places. `linkedNodes` are all that will ever be on the map. */
  show(graph: StoryGraph, linkedNodes: readonly StoryNode[]): void {
    this.linkedNodes = linkedNodes;
    this.layOutFirst();
    for (const { id, x, y } of this.canvas.notes) this.lastPositions.set(id, { x, y });
    const notes = new Map(graph.nodes.map((node) => [node.id, this.createNote(node)]));
    this.canvas.setGraph([...notes.values()], joinNotes(graph.links, notes));
    this.arrange();
  }

  setSizes(scaleOf: (id: string) => number): void {
    this.scaleOf = scaleOf;
    for (const note of this.canvas.notes) note.scale = scaleOf(note.id);
    this.canvas.repaint();
  }

  /** Puts the notes of these types into their groups, also those that appear later in the book. */
  handleGroupLayout(isShown: (node: StoryNode) => boolean): void {
    if (!this.canvas.notes.length) return;
    this.group(isShown);
    this.fit(this.canvas.notes);
    this.save();
  }

  /** Forgets every place and lays the notes out anew. */
  handleResetLayout(): void {
    this.pinnedPositions.clear();
    this.lastPositions.clear();
    for (const note of this.canvas.notes) {
      Object.assign(note, { ...note.start, vx: 0, vy: 0, fx: null, fy: null });
    }
    configureGraphForces(this.canvas.simulation, this.canvas.notes.length);
    this.canvas.reheat();
    this.isLaidOutAnew = true;
    this.save();
  }

  centerOn(id: string): void {
    const note = this.canvas.noteOf(id);
    if (note) this.canvas.lookAt({ center: { x: note.x, y: note.y } }, CENTERING_MS);
  }

  /** The notes have found their places, and stay there. */
  handleEngineStop(): void {
    for (const note of this.canvas.notes) this.pin(note);
    if (this.isLaidOutAnew) this.fit(this.canvas.notes, CENTERING_MS);
    this.isLaidOutAnew = false;
    this.save();
  }

  handleZoom({ k, x, y }: WorldMapCamera): void {
    if (!this.isMovedByMap && (k !== 1 || x !== 0 || y !== 0)) this.isMovedByAuthor = true;
  }

  handleZoomEnd(camera: WorldMapCamera): void {
    if (!this.isMovedByAuthor) return;
    this.isMovedByAuthor = false;
    if (this.isFirstMove) {
      this.isFirstMove = false;
      return;
    }
    this.viewTransform = camera;
    this.save();
  }

  /** The others hold still while one note moves. */
  handleNodeDrag(dragged: MapNote): void {
    for (const note of this.canvas.notes) {
      if (note !== dragged) Object.assign(note, { fx: note.x, fy: note.y });
    }
  }

  handleNodeDragEnd(note: MapNote): void {
    this.pin(note);
    this.save();
  }

  private layOutFirst(): void {
    if (!this.isFirstLayoutDue || !this.area.width || !this.linkedNodes.length) return;
    this.isFirstLayoutDue = false;
    this.group(() => true);
    // What has yet to appear shall come into view.
    this.byMap(() => this.fit(this.pinnedPositions.values()));
    this.save();
  }

  /** Notes that stay where they are keep the room that their type has among the groups. */
  private group(isMoved: (node: StoryNode) => boolean): void {
    const width = Math.max(this.area.width, LEAST_WIDTH);
    const height = Math.max(this.area.height, LEAST_HEIGHT);
    const places = layoutNodesByType(this.linkedNodes, width, height);
    for (const node of this.linkedNodes) {
      if (isMoved(node)) this.pinnedPositions.set(node.id, places.get(node.id)!);
    }
    for (const note of this.canvas.notes) Object.assign(note, this.pinOf(note.id));
  }

  private fit(notes: Iterable<WorldMapPosition>, ms = 0): void {
    const width = this.area.width - this.area.inset - 2 * NAME_REACH_PX;
    const height = this.area.height - 2 * NAME_REACH_PX;
    const camera = computeFitTransform(notes, width, height);
    if (!camera) return;
    const { k, x, y } = camera;
    const center = { x: (width / 2 - x) / k, y: (height / 2 - y) / k };
    this.canvas.lookAt({ center, zoom: k }, ms);
    this.viewTransform = { k, x: x + NAME_REACH_PX, y: y + NAME_REACH_PX };
  }

  private showsAll(): boolean {
    const { width, height, inset } = this.area;
    return [...this.pinnedPositions.values()].every((place) => {
      const { x, y } = this.canvas.toScreen(place);
      return x > inset && x < width && y > 0 && y < height;
    });
  }

  private restoreZoom(): void {
    const { k, x, y } = this.viewTransform ?? { k: 1, x: 0, y: 0 };
    const isMoved = Math.abs(k - 1) > 0.01 || Math.abs(x) > 1 || Math.abs(y) > 1;
    if (isMoved) this.byMap(() => this.canvas.lookAt({ zoom: k }));
  }

  /** Moves the camera without taking it for the author's doing. */
  private byMap(move: () => void): void {
    this.isMovedByMap = true;
    move();
    this.isMovedByMap = false;
  }

  private createNote(node: GraphNode): MapNote {
    const place = this.lastPositions.get(node.id) ?? node.start;
    return { ...node, ...place, ...this.pinOf(node.id), scale: this.scaleOf(node.id) };
  }

  private pinOf(id: string): Partial<MapNote> {
    const pin = this.pinnedPositions.get(id);
    return pin ? { x: pin.x, y: pin.y, fx: pin.x, fy: pin.y } : {};
  }

  /** Only notes without a place set the layout going. */
  private arrange(): void {
    if (this.canvas.notes.every(({ fx }) => fx != null)) return;
    configureJoiningForces(this.canvas.simulation);
    this.canvas.reheat();
  }

  private pin(note: MapNote): void {
    this.pinnedPositions.set(note.id, { x: note.x, y: note.y });
    Object.assign(note, this.pinOf(note.id));
  }

  private save(): void {
    const positions = Object.fromEntries(this.pinnedPositions);
    if (this.viewTransform) this.onSave(positions, this.viewTransform);
    else this.onSave(positions);
  }
}

const joinNotes = (links: readonly StoryLink[], notes: ReadonlyMap<string, MapNote>): MapLink[] =>
  links.map((link) => ({
    ...link,
    source: notes.get(link.source)!,
    target: notes.get(link.target)!,
  }));

const isPlace = (place: Partial<WorldMapPosition> | null) =>
  readNumber(place?.x) !== undefined && readNumber(place?.y) !== undefined;
