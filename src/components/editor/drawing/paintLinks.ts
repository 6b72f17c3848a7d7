import type { WorldMapPosition } from "../../../services/worldMapData";
import type { GraphView } from "../graph/GraphCanvas";
import type { MapLink, MapNote } from "../graph/mapNote";
import { LIFTED_SCALE, NODE_HEIGHT, NODE_WIDTH } from "../graph/noteSize";
import { RELATIONSHIP_COLORS } from "../graph/relationships";
import { BADGE_PX, drawRelationshipBadge } from "./relationshipBadge";
import { type ScreenBox, TakenRoom } from "./TakenRoom";

/** What the author is looking at. */
export interface Attention {
  hoveredId: string | null;
  selectedId: string | null;
  /** Where the notes lie that are not to be covered. */
  notes: readonly ScreenBox[];
}

/** From here on the signs of all links would hide the map: only those that are looked at have theirs. */
const MANY_SIGNS = 120;
/** From here on the lines themselves get thinner. */
const MANY_LINKS = 300;

/** The lines keep their width on the screen. The more there are, the thinner they get. */
export function paintLinkLines(
  context: CanvasRenderingContext2D,
  links: readonly MapLink[],
  hoveredId: string | null,
  view: GraphView,
): void {
  const shown = links.filter((link) => !isAt(link, hoveredId) && isInView(link, view));
  if (links.length <= MANY_LINKS) {
    // A light edge lets them stand out from wood and cork.
    const light = (hoveredId === null ? 0.3 : 0.08) * Math.min(1, MANY_SIGNS / links.length);
    context.strokeStyle = `rgba(255, 255, 255, ${light})`;
    context.lineWidth = 2.75 / view.zoom;
    for (const link of shown) drawLine(context, link);
  }
  const thinness = Math.min(1, Math.sqrt(MANY_LINKS / links.length));
  drawLines(context, shown, hoveredId, thinness / view.zoom);
}

/** Those at the hovered note stand out. */
export const paintHoveredLines = (
  context: CanvasRenderingContext2D,
  links: readonly MapLink[],
  hoveredId: string,
  zoom: number,
) =>
  drawLines(
    context,
    links.filter((link) => isAt(link, hoveredId)),
    hoveredId,
    1 / zoom,
  );

function drawLines(
  context: CanvasRenderingContext2D,
  links: readonly MapLink[],
  hoveredId: string | null,
  pixel: number,
): void {
  for (const link of links) {
    context.strokeStyle = linkStrokeColor(link, hoveredId);
    context.lineWidth = linkStrokeWidth(link, hoveredId) * pixel;
    drawLine(context, link);
  }
}

export function linkStrokeColor(link: MapLink, hoveredId: string | null): string {
  const color = RELATIONSHIP_COLORS[link.category];
  if (hoveredId === null) return `${color}99`;
  return isAt(link, hoveredId) ? color : `${color}33`;
}

export const linkStrokeWidth = (link: MapLink, hoveredId: string | null) =>
  isAt(link, hoveredId) ? 2 : 1.25;

/** Half a line's width, and a little more. */
const REACH_PX = 3;

const isInView = ({ source, target }: MapLink, view: GraphView) => {
  const reach = REACH_PX / view.zoom;
  return (
    Math.max(source.x, target.x) + reach >= view.left &&
    Math.min(source.x, target.x) - reach <= view.right &&
    Math.max(source.y, target.y) + reach >= view.top &&
    Math.min(source.y, target.y) - reach <= view.bottom
  );
};

/** Each by itself: one path of many lines that cross takes the browser ten times as long. */
function drawLine(context: CanvasRenderingContext2D, { source, target }: MapLink): void {
  context.beginPath();
  context.moveTo(source.x, source.y);
  context.lineTo(target.x, target.y);
  context.stroke();
}

/** Arrowheads, and signs where they can be seen. */
export function paintLinkExtras(
  context: CanvasRenderingContext2D,
  links: readonly MapLink[],
  attention: Attention,
  zoom: number,
): void {
  const { hoveredId, selectedId } = attention;
  const room = new TakenRoom(attention.notes);
  for (const link of links) {
    const isLookedAt = isAt(link, hoveredId) || isAt(link, selectedId);
    if (!hasExtras(link, hoveredId) || (!isLookedAt && links.length > MANY_SIGNS)) continue;
    const { source, target, category } = link;
    const angle = Math.atan2(target.y - source.y, target.x - source.x);
    const isLifted = target.id === hoveredId || target.id === selectedId;
    context.fillStyle = `${RELATIONSHIP_COLORS[category]}${isLookedAt ? "" : "99"}`;
    drawArrowhead(context, target, angle, isLifted, zoom);
    const place = placesOn(link).find(({ x, y }) =>
      room.take({ x: x * zoom, y: y * zoom, width: BADGE_PX, height: BADGE_PX }),
    );
    if (place) drawRelationshipBadge(context, category, { ...place, zoom });
  }
}

/** Of two links between the same notes one speaks for both. */
export const hasExtras = (link: MapLink, hoveredId: string | null) =>
  !link.isSecondOfPair &&
  link.source !== link.target &&
  (hoveredId === null || isAt(link, hoveredId));

/** Where something can stand on a link: in the middle, or where it has room beside the others. */
export const placesOn = ({ source, target }: MapLink): WorldMapPosition[] =>
  [0.5, 0.6, 0.4, 0.7, 0.3, 0.8, 0.2].map((share) => ({
    x: source.x + (target.x - source.x) * share,
    y: source.y + (target.y - source.y) * share,
  }));

export const isAt = ({ source, target }: MapLink, id: string | null) =>
  id !== null && (source.id === id || target.id === id);

/** Its tip is on the circle around the note. */
function drawArrowhead(
  context: CanvasRenderingContext2D,
  target: MapNote,
  angle: number,
  isLifted: boolean,
  zoom: number,
): void {
  const length = 6 * Math.max(1, 1 / zoom);
  const scale = target.scale * (isLifted ? LIFTED_SCALE : 1);
  const reach = (Math.hypot(NODE_WIDTH, NODE_HEIGHT) / 2) * scale;
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  const x = target.x - cos * reach;
  const y = target.y - sin * reach;
  context.beginPath();
  context.moveTo(x, y);
  context.lineTo(x - length * (cos + sin / 2), y - length * (sin - cos / 2));
  context.lineTo(x - length * (cos - sin / 2), y - length * (sin + cos / 2));
  context.fill();
}
