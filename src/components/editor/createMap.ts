/*
 * Builds the painter, the canvas and the arrangement of a map and ties them together through
 * callbacks. The canvas asks the painter to draw and to find notes, hands zooming, dragging and
 * the stop of its engine to the arrangement, and reports clicks as a note's id or null. Whoever
 * holds the result ends it with `destroy`.
 */
import type { WorldMapData } from "../../services/worldMapData";
import { MapPainter } from "./drawing/MapPainter";
import { GraphCanvas } from "./graph/GraphCanvas";
import { MapArrangement, type SavePositions } from "./graph/MapArrangement";

export interface LiveMap {
  canvas: GraphCanvas;
  painter: MapPainter;
  arrangement: MapArrangement;
  destroy: () => void;
}

interface MapOptions {
  saved: Pick<WorldMapData, "nodePositions" | "viewTransform">;
  onSave: SavePositions;
  /** A click on a note, or beside all notes. */
  onClick: (noteId: string | null) => void;
}

/** Brings the canvas to life. It shows nothing until it is given a graph and an area. */
export function createMap(
  element: HTMLCanvasElement,
  context: CanvasRenderingContext2D,
  { saved, onSave, onClick }: MapOptions,
): LiveMap {
  const painter = new MapPainter(context);
  const canvas: GraphCanvas = new GraphCanvas(element, context, {
    paint: (view) => painter.paint(view),
    findNote: (position, zoom) => painter.findNote(position, zoom),
    // `arrangement` is declared further down because it needs the canvas, so these arrow functions
    // look it up only when they are called. A call before that declaration has run would throw.
    onEngineStop: () => arrangement.handleEngineStop(),
    onZoom: (camera) => arrangement.handleZoom(camera),
    onZoomEnd: (camera) => arrangement.handleZoomEnd(camera),
    onNodeDrag: (note) => arrangement.handleNodeDrag(note),
    onNodeDragEnd: (note) => arrangement.handleNodeDragEnd(note),
    onNodeClick: (note) => onClick(note?.id ?? null),
    onNodeHover: (note) => {
      painter.hoveredId = note?.id ?? null;
      element.style.cursor = note ? "pointer" : "default";
      // Setting `hoveredId` paints nothing by itself.
      canvas.repaint();
    },
  });
  const arrangement = new MapArrangement(canvas, saved, onSave);

  // Fonts arrive when a text first needs them.
  const handleFonts = () => {
    // Has to precede the repaint, which would otherwise work with the old measurements.
    painter.forgetTexts();
    canvas.repaint();
  };
  document.fonts.addEventListener("loadingdone", handleFonts);
  return {
    canvas,
    painter,
    arrangement,
    destroy() {
      document.fonts.removeEventListener("loadingdone", handleFonts);
      canvas.destroy();
    },
  };
}
