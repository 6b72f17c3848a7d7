import { type D3DragEvent, drag } from "d3-drag";
import type { ForceLink } from "d3-force";
import { select } from "d3-selection";
import { type D3ZoomEvent, type ZoomTransform, zoom, zoomIdentity, zoomTransform } from "d3-zoom";
import type { WorldMapCamera, WorldMapPosition } from "../../../services/worldMapData";
import { createSimulation } from "./graphForces";
import type { MapLink, MapNote } from "./mapNote";

/** What the canvas asks and tells. It tells of camera moves, whoever made them. */
export interface GraphCanvasEvents {
  /** Draws in the map's units. True asks for another frame, since something is still moving. */
  paint(view: GraphView): boolean;
  /** The uppermost note at a place of the map. */
  findNote(position: WorldMapPosition, zoom: number): MapNote | null;
  onEngineStop(): void;
  onZoom(camera: WorldMapCamera): void;
  onZoomEnd(camera: WorldMapCamera): void;
  onNodeDrag(note: MapNote): void;
  onNodeDragEnd(note: MapNote): void;
  /** Null beside all notes. */
  onNodeClick(note: MapNote | null): void;
  onNodeHover(note: MapNote | null): void;
}

/** The part of the map that is in sight, in the map's units, and the pixels that one of them takes. */
export interface GraphView {
  zoom: number;
  left: number;
  top: number;
  right: number;
  bottom: number;
  /** There is more to come: the picture need not be perfect yet. */
  isMoving: boolean;
}

/** In pixels. The map keeps clear of the `inset` at the left, where something floats above it. */
export interface GraphArea {
  width: number;
  height: number;
  inset: number;
}

const ZOOM_LIMITS: [number, number] = [0.05, 8];

/** The layout is at rest after 300 steps. */
const STEP_MS = 5;
/** What it may take of a frame: the rest is for the drawing. */
const LAYOUT_MS = 4;
/** There are no frames while the window is hidden. */
const LONGEST_FRAME_MS = 200;

/** A press that moves less is a click. */
const CLICK_DISTANCE_PX = 4;

/** Where a note is held. By its id, since the notes may change meanwhile. */
interface Grip {
  id: string;
  x: number;
  y: number;
  /** From the pointer to the note, in the map's units. */
  dx: number;
  dy: number;
  hasMoved: boolean;
}

type DragEvent = D3DragEvent<HTMLCanvasElement, unknown, Grip>;

/** A camera that is on its way to another part of the map. */
interface Glide {
  from: Sight;
  to: Sight;
  start: number;
  ms: number;
}

/** What is in the middle, and how large. */
export interface Sight {
  center: WorldMapPosition;
  zoom: number;
}

/** Notes and links on a canvas, which lays them out and lets the author zoom, pan and drag. */
export class GraphCanvas {
  notes: MapNote[] = [];
  links: MapLink[] = [];
  readonly simulation = createSimulation();
  private area: GraphArea = { width: 0, height: 0, inset: 0 };
  private isArranging = false;
  /** While the author zooms, pans or drags. */
  private isHeld = false;
  private lastStep = 0;
  private glide: Glide | null = null;
  private frame = 0;
  private hovered: MapNote | null = null;
  private isShifting = false;
  private readonly zoom = zoom<HTMLCanvasElement, unknown>();

  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly context: CanvasRenderingContext2D,
    private readonly events: GraphCanvasEvents,
  ) {
    this.listenToDrags();
    this.listenToZoom();
    canvas.addEventListener("pointermove", this.handlePointerMove);
    canvas.addEventListener("pointerleave", this.handlePointerLeave);
    canvas.addEventListener("click", this.handleClick);
  }

  destroy(): void {
    cancelAnimationFrame(this.frame);
    select(this.canvas).on(".zoom", null).on(".drag", null);
    this.canvas.removeEventListener("pointermove", this.handlePointerMove);
    this.canvas.removeEventListener("pointerleave", this.handlePointerLeave);
    this.canvas.removeEventListener("click", this.handleClick);
  }

  /** The layout stays at rest until it is reheated. */
  setGraph(notes: MapNote[], links: MapLink[]): void {
    this.notes = notes;
    this.links = links;
    this.simulation.nodes(notes);
    this.simulation.force<ForceLink<MapNote, MapLink>>("link")?.links(links);
    this.repaint();
  }

  reheat(): void {
    this.simulation.alpha(1);
    this.isArranging = true;
    this.lastStep = performance.now();
    this.repaint();
  }

  /** What is in the middle stays there. */
  setArea(area: GraphArea): void {
    const before = middleOf(this.area);
    this.area = area;
    const after = middleOf(area);
    const { k, x, y } = this.transform;
    this.isShifting = true;
    this.apply(k, x + after.x - before.x, y + after.y - before.y);
    this.isShifting = false;
    // At once, since a canvas of a new size is empty.
    this.drawFrame();
  }

  /** Moves the camera. At once, it has told so when it returns. */
  lookAt(sight: Partial<Sight>, ms = 0): void {
    const from = this.sight;
    const to = { ...from, ...sight };
    this.glide = ms ? { from, to, start: performance.now(), ms } : null;
    if (ms) this.repaint();
    else this.applySight(to);
  }

  noteOf(id: string): MapNote | undefined {
    return this.notes.find((note) => note.id === id);
  }

  /** From the map's units to pixels on the canvas. */
  toScreen({ x, y }: WorldMapPosition): WorldMapPosition {
    const { transform } = this;
    return { x: transform.applyX(x), y: transform.applyY(y) };
  }

  /** At a place of the canvas, in pixels. */
  findNote(place: WorldMapPosition): MapNote | null {
    return this.events.findNote(this.toGraph(place), this.transform.k);
  }

  repaint(): void {
    this.frame ||= requestAnimationFrame(() => {
      this.frame = 0;
      this.advance();
      this.drawFrame();
    });
  }

  private get sight(): Sight {
    return { center: this.toGraph(middleOf(this.area)), zoom: this.transform.k };
  }

  private applySight({ center, zoom }: Sight): void {
    const middle = middleOf(this.area);
    this.apply(zoom, middle.x - center.x * zoom, middle.y - center.y * zoom);
  }

  private toGraph({ x, y }: WorldMapPosition): WorldMapPosition {
    const { transform } = this;
    return { x: transform.invertX(x), y: transform.invertY(y) };
  }

  private get transform(): ZoomTransform {
    return zoomTransform(this.canvas);
  }

  private apply(k: number, x: number, y: number): void {
    this.zoom.transform(select(this.canvas), zoomIdentity.translate(x, y).scale(k));
  }

  private advance(): void {
    if (this.isArranging) this.stepLayout();
    if (this.glide) this.followGlide(this.glide);
  }

  /** Takes the steps that are due since the last frame, as far as there is time for them. */
  private stepLayout(): void {
    const start = performance.now();
    const elapsed = Math.min(LONGEST_FRAME_MS, start - this.lastStep);
    this.lastStep = start;
    for (let due = elapsed / STEP_MS; due > 0; due--) {
      this.simulation.tick();
      if (this.simulation.alpha() < this.simulation.alphaMin()) {
        this.isArranging = false;
        this.events.onEngineStop();
        return;
      }
      if (performance.now() - start > LAYOUT_MS) return;
    }
  }

  private followGlide({ from, to, start, ms }: Glide): void {
    const share = Math.min(1, (performance.now() - start) / ms);
    const between = (a: number, b: number) => a + (b - a) * (1 - (1 - share) ** 3);
    // The last step is the one whose end is told.
    if (share === 1) this.glide = null;
    this.applySight({
      center: {
        x: between(from.center.x, to.center.x),
        y: between(from.center.y, to.center.y),
      },
      zoom: between(from.zoom, to.zoom),
    });
  }

  private drawFrame(): void {
    const { canvas, context, area, transform } = this;
    if (!area.width || !area.height) return;
    const ratio = window.devicePixelRatio || 1;
    const width = Math.round(area.width * ratio);
    const height = Math.round(area.height * ratio);
    if (canvas.width !== width) canvas.width = width;
    if (canvas.height !== height) canvas.height = height;

    const { k, x, y } = transform;
    context.setTransform(1, 0, 0, 1, 0, 0);
    context.clearRect(0, 0, width, height);
    // Whole pixels, since what rests is copied.
    context.setTransform(ratio * k, 0, 0, ratio * k, Math.round(ratio * x), Math.round(ratio * y));
    const { x: left, y: top } = this.toGraph({ x: 0, y: 0 });
    const { x: right, y: bottom } = this.toGraph({ x: area.width, y: area.height });
    const isMoving = this.isHeld || this.isArranging || this.glide !== null;
    canvas.toggleAttribute("data-moving", isMoving);
    const isAppearing = this.events.paint({ zoom: k, left, top, right, bottom, isMoving });
    if (isAppearing || this.isArranging || this.glide) this.repaint();
  }

  private setHeld(isHeld: boolean): void {
    this.isHeld = isHeld;
    this.repaint();
  }

  private listenToZoom(): void {
    this.zoom
      .scaleExtent(ZOOM_LIMITS)
      .on("start", () => this.setHeld(true))
      .on("zoom", ({ sourceEvent }: D3ZoomEvent<HTMLCanvasElement, unknown>) => {
        if (sourceEvent) this.glide = null;
        this.repaint();
        if (!this.isShifting) this.events.onZoom(this.camera);
      })
      .on("end", () => {
        this.setHeld(false);
        if (!this.isShifting && !this.glide) this.events.onZoomEnd(this.camera);
      });
    select(this.canvas).call(this.zoom).on("dblclick.zoom", null);
  }

  /** Without a move x and y are 0, and the map's origin is in the middle. */
  private get camera(): WorldMapCamera {
    const { k, x, y } = this.transform;
    const middle = middleOf(this.area);
    return { k, x: x - middle.x, y: y - middle.y };
  }

  /** Before the zoom listens: it pans where no note is held. */
  private listenToDrags(): void {
    const hold = drag<HTMLCanvasElement, unknown, Grip | undefined>()
      .container(this.canvas)
      .clickDistance(CLICK_DISTANCE_PX)
      .subject((event: { x: number; y: number }) => this.grip(event))
      .on("start", () => this.setHeld(true))
      .on("drag", ({ x, y, subject }: DragEvent) => {
        subject.hasMoved ||= Math.hypot(x - subject.x, y - subject.y) > CLICK_DISTANCE_PX;
        const note = this.noteOf(subject.id);
        if (!subject.hasMoved || !note) return;
        const pointer = this.toGraph({ x, y });
        note.fx = note.x = pointer.x + subject.dx;
        note.fy = note.y = pointer.y + subject.dy;
        this.events.onNodeDrag(note);
        this.repaint();
      })
      .on("end", ({ subject }: DragEvent) => {
        this.setHeld(false);
        const note = this.noteOf(subject.id);
        if (subject.hasMoved && note) this.events.onNodeDragEnd(note);
      });
    select(this.canvas).call(hold);
  }

  private grip({ x, y }: WorldMapPosition): Grip | undefined {
    const note = this.findNote({ x, y });
    if (!note) return undefined;
    const pointer = this.toGraph({ x, y });
    const { id } = note;
    return { id, x, y, dx: note.x - pointer.x, dy: note.y - pointer.y, hasMoved: false };
  }

  private readonly handlePointerMove = ({ offsetX, offsetY, buttons }: PointerEvent) => {
    if (!buttons) this.hover(this.findNote({ x: offsetX, y: offsetY }));
  };

  private readonly handleClick = ({ offsetX, offsetY }: MouseEvent) =>
    this.events.onNodeClick(this.findNote({ x: offsetX, y: offsetY }));

  private readonly handlePointerLeave = () => this.hover(null);

  private hover(note: MapNote | null): void {
    if (note?.id === this.hovered?.id) return;
    this.hovered = note;
    this.events.onNodeHover(note);
  }
}

const middleOf = ({ width, height, inset }: GraphArea): WorldMapPosition => ({
  x: (inset + width) / 2,
  y: height / 2,
});
