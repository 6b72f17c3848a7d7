/*
 * Builds one map object on a canvas after mounting and then feeds it the options through separate
 * effects. The first effect creates the map, measures its area and puts it into state. That
 * renders again, and the remaining effects, which had nothing to work on while the map was null,
 * hand over camera, sizes, notes, traits and selection. From then on an effect repeats when one of
 * its own inputs changes. The canvas needs a parent element, whose size is the area of the map.
 */
import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import type { WorldMapData } from "../../services/worldMapData";
import { createMap, type LiveMap } from "./createMap";
import type { OpenNote } from "./drawing/MapPainter";
import type { StoryGraph } from "./graph/buildGraph";
import type { SavePositions } from "./graph/MapArrangement";
import type { StoryNode } from "./graph/readStory";

/** Lets the selection show before the map moves. */
const CENTERING_DELAY_MS = 60;

/** What floats at the left of the map, where there is room to keep clear of it. */
const CONTROLS_WIDTH_PX = 272;
const ROOMY_WIDTH_PX = 560;

interface LiveMapOptions {
  worldMap: WorldMapData | undefined;
  graph: StoryGraph;
  /** All notes that ever come onto the map. */
  linkedNodes: readonly StoryNode[];
  scaleById: ReadonlyMap<string, number>;
  traitsOf: (id: string) => readonly string[];
  isGroundDark: boolean;
  selectedId: string | null;
  open: OpenNote | null;
  onClick: (noteId: string | null) => void;
  onPositionsSave?: SavePositions;
}

/** Keeps the canvas in step with the screen. Null until the canvas is there. */
export function useLiveMap(
  canvas: RefObject<HTMLCanvasElement | null>,
  options: LiveMapOptions,
): LiveMap | null {
  const [map, setMap] = useState<LiveMap | null>(null);
  // Effect events call the newest callbacks without being dependencies, so a new `onClick` from
  // the caller does not destroy and rebuild the map.
  const handleClick = useEffectEvent(options.onClick);
  const save = useEffectEvent<SavePositions>((...places) => options.onPositionsSave?.(...places));
  const readSaved = useEffectEvent(() => options.worldMap ?? {});

  useEffect(() => {
    const element = canvas.current;
    const context = element?.getContext("2d");
    if (!element || !context) return;
    const created = createMap(element, context, {
      saved: readSaved(),
      onSave: (...places) => save(...places),
      onClick: (id) => handleClick(id),
    });
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = element.parentElement!;
      // A parent 560 px wide gives an inset of 272; at 559 px the inset is 0, as too little width
      // would be left beside the controls.
      const inset = width >= ROOMY_WIDTH_PX ? CONTROLS_WIDTH_PX : 0;
      created.arrangement.setArea({ width, height, inset });
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element.parentElement!);
    setMap(created);
    return () => {
      observer.disconnect();
      created.destroy();
    };
  }, [canvas]);

  const { worldMap, graph, linkedNodes, scaleById, traitsOf, selectedId, open } = options;
  const { isGroundDark } = options;
  const camera = worldMap?.viewTransform;
  useEffect(() => {
    if (camera) map?.arrangement.setCamera(camera);
  }, [map, camera]);
  useEffect(() => {
    map?.arrangement.setSizes((id) => scaleById.get(id) ?? 1);
  }, [map, scaleById]);
  useEffect(() => {
    if (!map) return;
    map.arrangement.show(graph, linkedNodes);
    map.painter.show(map.canvas.notes, map.canvas.links);
  }, [map, graph, linkedNodes]);
  useEffect(() => {
    map?.painter.setTraits(traitsOf);
    map?.painter.setGround(isGroundDark);
    map?.canvas.repaint();
  }, [map, traitsOf, isGroundDark]);
  useEffect(() => {
    if (!map) return;
    map.painter.open = open;
    map.canvas.repaint();
  }, [map, open]);
  // A note selected before the map exists is centered too, since the effect runs again with the
  // map. Another selection within the 60 ms cancels the pending move, and null starts none.
  useEffect(() => {
    if (selectedId === null) return;
    const timer = setTimeout(() => map?.arrangement.centerOn(selectedId), CENTERING_DELAY_MS);
    return () => clearTimeout(timer);
  }, [map, selectedId]);
  return map;
}
