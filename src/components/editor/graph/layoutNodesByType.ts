import type { WorldMapPosition } from "../../../services/worldMapData";
import { NODE_TYPES } from "./nodeTypes";
import { NODE_HEIGHT, NODE_WIDTH } from "./noteSize";
import type { StoryNode } from "./readStory";
import { getStableNodeSeed } from "./stableSeed";

const COLUMN_STEP = NODE_WIDTH * 1.75;
const ROW_STEP = NODE_HEIGHT * 1.55;

/** Between the grids of two types. */
const CLUSTER_GAP = 60;
const STEP = 20;

/** Each type in a grid of its own, by name, the grids in a circle: where each node belongs, by id. */
export function layoutNodesByType(
  nodes: readonly StoryNode[],
  width: number,
  height: number,
): Map<string, WorldMapPosition> {
  const grids = NODE_TYPES.map((type) => nodes.filter((node) => node.type === type))
    .filter(({ length }) => length > 0)
    .map(createGrid);
  arrangeGrids(grids, 0.32 * Math.min(width, height));
  return new Map(
    grids.flatMap(({ places, x, y }) =>
      places.map(({ id, dx, dy }) => [id, { x: x + dx, y: y + dy }]),
    ),
  );
}

interface Grid extends WorldMapPosition {
  width: number;
  height: number;
  /** From the middle of the grid. */
  places: { id: string; dx: number; dy: number }[];
}

function createGrid(members: readonly StoryNode[]): Grid {
  const columns = Math.ceil(Math.sqrt(members.length));
  const rows = Math.ceil(members.length / columns);
  const places = members
    .toSorted((a, b) => a.name.localeCompare(b.name))
    .map(({ id, name }, index) => {
      const jitter = jitterOf(id || name);
      const column = (index % columns) - (columns - 1) / 2;
      const row = Math.floor(index / columns) - (rows - 1) / 2;
      return { id, dx: column * COLUMN_STEP + jitter.x, dy: row * ROW_STEP + jitter.y };
    });
  return { x: 0, y: 0, width: columns * COLUMN_STEP, height: rows * ROW_STEP, places };
}

/** Notes that stick on a wall are never quite in line. */
function jitterOf(text: string): WorldMapPosition {
  const seed = getStableNodeSeed(text);
  // The shift takes seeds from 2^31 on as negative, and saved maps were laid out like this.
  return { x: ((seed % 17) - 8) * 1.5, y: (((seed >> 4) % 17) - 8) * 1.5 };
}

/** The circle grows until no grids meet. Then each comes nearer again, as far as the others let it. */
function arrangeGrids(grids: readonly Grid[], leastRadius: number): void {
  const directions = grids.map((_, index) => {
    const angle = -Math.PI / 2 + (index / grids.length) * 2 * Math.PI;
    return { x: Math.cos(angle), y: Math.sin(angle) };
  });
  const isClear = (grid: Grid) => grids.every((other) => other === grid || !meet(grid, other));
  let radius = leastRadius;
  do {
    grids.forEach((grid, index) => {
      grid.x = directions[index]!.x * radius;
      grid.y = directions[index]!.y * radius;
    });
    radius += STEP;
  } while (!grids.every(isClear));

  const approach = (grid: Grid, axis: "x" | "y", least: number) => {
    const before = grid[axis];
    if (Math.abs(before) - STEP < Math.abs(least)) return false;
    grid[axis] -= Math.sign(before) * STEP;
    if (isClear(grid)) return true;
    grid[axis] = before;
    return false;
  };
  let isMoving = true;
  while (isMoving) {
    isMoving = false;
    grids.forEach((grid, index) => {
      const { x, y } = directions[index]!;
      const hasMovedY = approach(grid, "y", y * leastRadius);
      const hasMovedX = approach(grid, "x", x * leastRadius);
      isMoving ||= hasMovedX || hasMovedY;
    });
  }
}

const meet = (a: Grid, b: Grid) =>
  Math.abs(a.x - b.x) < (a.width + b.width) / 2 + CLUSTER_GAP &&
  Math.abs(a.y - b.y) < (a.height + b.height) / 2 + CLUSTER_GAP;
