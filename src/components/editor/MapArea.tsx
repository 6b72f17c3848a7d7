/*
 * Puts together the background, the canvas that the notes are drawn on, a message for an empty map
 * and the card of an open character. useLiveMap gets the canvas and the graph and gives back the
 * live map, which can be missing at first; the handle for the parent, the arrow keys and the card
 * work through it. The selection belongs to the parent, so clicks, keys and the card's close
 * button just report through onSelect. The open note is tracked apart from the selected one,
 * because a note can still be closing after its selection is gone.
 */
import { type Ref, useCallback, useEffect, useImperativeHandle, useRef } from "react";
import { isRecord } from "../../model/isRecord";
import type { BookRecord } from "../../services/records/bookRecord";
import type { WorldMapData } from "../../services/worldMapData";
import { findByArrow } from "../../ui/moveFocus";
import { CharacterCard } from "./CharacterCard";
import type { StoryGraph } from "./graph/buildGraph";
import type { SavePositions } from "./graph/MapArrangement";
import type { MapNote } from "./graph/mapNote";
import type { StoryNode } from "./graph/readStory";
import { MapBackground } from "./MapBackground";
import { MapMessage } from "./MapMessage";
import { readTexts } from "./readValues";
import { useLiveMap } from "./useLiveMap";
import { useOpenNote } from "./useOpenNote";
import type { WorldMapBackground } from "./worldMapBackgrounds";

/**
 * Lets the parent give commands that don't fit into props. While there is no live map, both do
 * nothing.
 */
export interface MapAreaHandle {
  group: (isMoved: (node: StoryNode) => boolean) => void;
  reset: () => void;
}

interface MapAreaProps {
  ref: Ref<MapAreaHandle>;
  book: BookRecord;
  worldMap: WorldMapData | undefined;
  graph: StoryGraph;
  /** All notes that ever come onto the map. */
  linkedNodes: readonly StoryNode[];
  scaleById: ReadonlyMap<string, number>;
  background: WorldMapBackground;
  /** In itself, or by the theme. */
  isGroundDark: boolean;
  /** There are notes that appear further on in the book. */
  hasLaterNotes: boolean;
  selectedId: string | null;
  onSelect: (id: string | null) => void;
  onPositionsSave?: SavePositions;
}

/** The map itself, and the card of the character that is open. */
export function MapArea(props: MapAreaProps) {
  const { ref, book, worldMap, graph, linkedNodes, scaleById, background, hasLaterNotes } = props;
  const { isGroundDark, selectedId, onSelect, onPositionsSave } = props;
  const canvas = useRef<HTMLCanvasElement>(null);
  const open = useOpenNote(selectedId, graph, worldMap, book);
  const details = worldMap?.details;
  // Gives the same function until the details change, so that a mere re-render doesn't hand a new
  // one to the map.
  const traitsOf = useCallback(
    (id: string) => {
      // Typed as unknown so that the shape has to be checked first; a character without a proper
      // record has no traits.
      const detail: unknown = details?.[id];
      return isRecord(detail) ? readTexts(detail.traits) : [];
    },
    [details],
  );

  const map = useLiveMap(canvas, {
    worldMap,
    graph,
    linkedNodes,
    scaleById,
    traitsOf,
    isGroundDark,
    selectedId,
    open,
    // A second click closes a note again, also while it is closing.
    onClick: (id) => onSelect(id === selectedId || id === open?.id ? null : id),
    onPositionsSave,
  });
  // The keys that were for a card are for the map when it closes.
  useEffect(() => {
    // The card is a child of the same element as the canvas, so this covers focus on its buttons.
    // The check needs the card to be still there when selectedId turns null, as focus falls to the
    // body once a focused element is removed. Focus outside the area, for instance on a filter, is
    // left where it is.
    const area = canvas.current?.parentElement;
    if (selectedId === null && area?.contains(document.activeElement)) canvas.current?.focus();
  }, [selectedId]);
  useImperativeHandle(
    ref,
    () => ({
      // The map is looked up when the handle is built, hence the dependency on it: without that,
      // the parent would go on talking to an earlier map or to none.
      group: (isMoved) => map?.arrangement.handleGroupLayout(isMoved),
      reset: () => map?.arrangement.handleResetLayout(),
    }),
    [map],
  );

  return (
    <div className="world-map__area">
      <MapBackground background={background} />
      {/* biome-ignore lint/a11y/noInteractiveElementToNoninteractiveRole: the notes are drawn, and the keys are for them. */}
      <canvas
        ref={canvas}
        role="application"
        aria-label={open?.node.name ?? "Notes"}
        aria-description="The arrow keys lead from note to note"
        data-theme={isGroundDark ? "dark" : "default"}
        tabIndex={0}
        onKeyDown={({ key }) => {
          // Before the map is live there are no notes to go to, and the key does nothing.
          const next = findNextNote(key, map?.canvas.notes ?? [], selectedId);
          if (next) onSelect(next.id);
        }}
      />
      {!graph.nodes.length && (
        <MapMessage book={book} hasNotes={Boolean(worldMap?.nodes)} comeLater={hasLaterNotes} />
      )}
      {map && open?.node.type === "Character" && (
        <CharacterCard
          key={open.id}
          book={book}
          worldMap={worldMap}
          links={graph.links}
          node={open.node}
          progress={open.progress}
          map={map}
          onClose={() => onSelect(null)}
        />
      )}
    </div>
  );
}

/**
 * With no selected note among those on the map, an arrow key of whichever direction starts at the
 * first note. This also covers a selectedId whose note has been filtered away. Otherwise the
 * selected note is taken out of the candidates, so that it can't be found as its own neighbour.
 */
function findNextNote(
  key: string,
  notes: readonly MapNote[],
  selectedId: string | null,
): MapNote | undefined {
  const selected = notes.find(({ id }) => id === selectedId);
  if (!selected) return key.startsWith("Arrow") ? notes[0] : undefined;
  const others = notes.filter((note) => note !== selected);
  return findByArrow(key, selected, others, (note) => note);
}
