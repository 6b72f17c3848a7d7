import {
  type ForceLink,
  type ForceManyBody,
  type ForceX,
  type ForceY,
  forceCollide,
  forceLink,
  forceManyBody,
  forceSimulation,
  forceX,
  forceY,
  type Simulation,
} from "d3-force";
import { keepApart } from "./keepApart";
import type { MapLink, MapNote } from "./mapNote";

export type GraphSimulation = Simulation<MapNote, MapLink>;

interface ForceSettings {
  linkDistance: number;
  linkStrength: number;
  chargeStrength: number;
  centerStrength: number;
}

const GRAPH_LINK_STRENGTH = 0.14;
const GRAPH_CENTER_STRENGTH = 0.12;
const COLLISION_RADIUS = 110;

/** At rest until it is stepped by hand. */
export function createSimulation(): GraphSimulation {
  const simulation = forceSimulation<MapNote, MapLink>()
    .stop()
    .force("charge", forceManyBody<MapNote>())
    .force("link", forceLink<MapNote, MapLink>())
    // Each note by itself: moving all at once would carry free notes away from the pinned ones.
    .force("centerX", forceX<MapNote>())
    .force("centerY", forceY<MapNote>())
    .force("apart", keepApart());
  configureJoiningForces(simulation);
  return simulation;
}

/** For single notes that look for their place among those that have one. */
export function configureJoiningForces(simulation: GraphSimulation): void {
  applyForces(simulation, {
    linkDistance: 260,
    linkStrength: 0.18,
    chargeStrength: -760,
    centerStrength: 0.18,
  });
}

/** For laying out all notes anew. */
export function configureGraphForces(simulation: GraphSimulation, nodeCount: number): void {
  applyForces(simulation, {
    ...graphForceParams(nodeCount),
    linkStrength: GRAPH_LINK_STRENGTH,
    centerStrength: GRAPH_CENTER_STRENGTH,
  });
  simulation.force("collide", forceCollide<MapNote>(COLLISION_RADIUS).strength(0.9).iterations(3));
}

/** The more notes, the more room between them. */
export function graphForceParams(nodeCount: number) {
  const count = Math.max(1, nodeCount);
  return {
    linkDistance: Math.round(clamp(250 + 34 * Math.sqrt(count), 300, 580)),
    chargeStrength: -Math.round(clamp(550 + 18 * count, 1000, 2600)),
  };
}

function applyForces(simulation: GraphSimulation, settings: ForceSettings): void {
  simulation.force<ForceManyBody<MapNote>>("charge")?.strength(settings.chargeStrength);
  simulation
    .force<ForceLink<MapNote, MapLink>>("link")
    ?.distance(settings.linkDistance)
    .strength(settings.linkStrength);
  simulation.force<ForceX<MapNote>>("centerX")?.strength(settings.centerStrength);
  simulation.force<ForceY<MapNote>>("centerY")?.strength(settings.centerStrength);
}

const clamp = (value: number, least: number, most: number) =>
  Math.max(least, Math.min(most, value));
