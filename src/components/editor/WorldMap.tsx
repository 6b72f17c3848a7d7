/*
 * Turns a book's analysis into a map with filters, a timeline and a card for the selected
 * character. The raw nodes and links are read first, then narrowed by the hidden types and by how
 * far the timeline has come; the resulting graph feeds the canvas, the note sizes and the list of
 * filtered-out notes. Hidden types, size mode and selection are state of WorldMap, and its
 * children report changes back to it. Positions go another way: the map area is told to group or
 * reset through a ref, and the arrangement is reported through onPositionsSave.
 */
import "./WorldMap.css";
import { Settings, X } from "lucide-react";
import { type CSSProperties, useMemo, useRef, useState } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserProfile } from "../../services/records/userProfile";
import { IconButton } from "../../ui/IconButton";
import { useDismiss } from "../../ui/useDismiss";
import { FilteredOut } from "./FilteredOut";
import { buildGraph } from "./graph/buildGraph";
import type { SavePositions } from "./graph/MapArrangement";
import { type NodeSizeMode, nodeSizeScaleById } from "./graph/nodeSizeScale";
import type { NodeType } from "./graph/nodeTypes";
import { readLinks, readNodes } from "./graph/readStory";
import { MapArea, type MapAreaHandle } from "./MapArea";
import { MapControls } from "./MapControls";
import { RelationshipKey } from "./RelationshipKey";
import { TimelineSidebar } from "./timeline/TimelineSidebar";
import { useTimeline } from "./timeline/useTimeline";
import { useWorldMapData } from "./useWorldMapData";
import { findWorldMapBackground } from "./worldMapBackgrounds";

export interface WorldMapProps {
  book: BookRecord;
  user: UserProfile;
  /** How far into the book the author is, from 0 to 1. */
  progress?: number;
  /**
   * Without a handler its button is left out of the header; the same goes for the settings.
   */
  onClose?: () => void;
  onOpenSettings?: () => void;
  /** Takes the whole arrangement after each change; the book's analysis brings it back next time. */
  onPositionsSave?: SavePositions;
}

/** The story's people, places and things with their relationships, in all of the room it is given. */
export function WorldMap(props: WorldMapProps) {
  const { book, user, progress = 0, onClose, onOpenSettings, onPositionsSave } = props;
  const worldMap = useWorldMapData(book);
  // Depends on the list and not on the whole map, so that a new worldMap object carrying the same
  // nodes, such as one with fresh positions, doesn't cause the graph to be built again.
  const nodes = useMemo(() => readNodes(worldMap?.nodes), [worldMap?.nodes]);
  const links = useMemo(() => readLinks(worldMap?.links), [worldMap?.links]);
  // Built without filters, so it holds the notes that have a partner anywhere in the book. Against
  // it one can tell whether notes are still to come.
  const linkedNodes = useMemo(() => buildGraph(nodes, links).nodes, [nodes, links]);

  const timeline = useTimeline(book, { nodes, links }, progress);
  const { isIntroduced, progressOf } = timeline;
  const [hiddenTypes, setHiddenTypes] = useState<ReadonlySet<NodeType>>(new Set());
  // A note must be of a visible type and already introduced. Hiding a type can take others with
  // it: if Ines and the quay are both joined to the bell alone, hiding items leaves them without a
  // partner, and they move to graph.orphaned.
  const graph = useMemo(() => {
    const isShown: typeof isIntroduced = (node) =>
      !hiddenTypes.has(node.type) && isIntroduced(node);
    return buildGraph(nodes, links, { isShown, progressOf });
  }, [nodes, links, hiddenTypes, isIntroduced, progressOf]);

  const [sizeMode, setSizeMode] = useState<NodeSizeMode>("uniform");
  const details = worldMap?.details;
  const scaleById = useMemo(
    () => nodeSizeScaleById(graph, sizeMode, details),
    [graph, sizeMode, details],
  );

  const [selectedId, setSelectedId] = useState<string | null>(null);
  // Looked up among all the nodes and not just those in the graph, so the timeline keeps its
  // selected note even when a filter takes that note off the map.
  const selected = nodes.find(({ id }) => id === selectedId) ?? null;
  // Tied to the selection and not to a card on the screen, so that Escape already works before the
  // card has been drawn.
  useDismiss({
    isOpen: selectedId !== null,
    onClose: () => setSelectedId(null),
    inside: [],
    closesOnPress: false,
  });

  // Filled by MapArea with its group and reset commands; null until that is mounted.
  const map = useRef<MapAreaHandle>(null);
  const background = findWorldMapBackground(user.worldMapBackground);
  return (
    <section className="world-map" aria-label="World map">
      <header>
        <h1>{book.title}</h1>
        {onOpenSettings && (
          <IconButton label="Settings" onClick={onOpenSettings}>
            <Settings size={18} aria-hidden="true" />
          </IconButton>
        )}
        {onClose && (
          <IconButton label="Close" onClick={onClose}>
            <X size={18} aria-hidden="true" />
          </IconButton>
        )}
      </header>
      <div className="world-map__column" style={{ "--ground": background.base } as CSSProperties}>
        <MapArea
          ref={map}
          book={book}
          worldMap={worldMap}
          background={background}
          isGroundDark={background.isDark || user.displayTheme === "dark"}
          hasLaterNotes={linkedNodes.some(
            (node) => !hiddenTypes.has(node.type) && !isIntroduced(node),
          )}
          graph={graph}
          linkedNodes={linkedNodes}
          scaleById={scaleById}
          selectedId={selectedId}
          onSelect={setSelectedId}
          onPositionsSave={onPositionsSave}
        />
        <div className="world-map__left">
          <MapControls
            hiddenTypes={hiddenTypes}
            onHiddenTypesChange={setHiddenTypes}
            sizeMode={sizeMode}
            onSizeModeChange={setSizeMode}
            onGroup={() => {
              // Lets go of the open note first, so that no card stays selected while the notes are
              // rearranged.
              setSelectedId(null);
              // The test looks at the types alone and not at the timeline: it also holds for notes
              // that appear later in the book, while those of hidden types keep their places.
              map.current?.group((node) => !hiddenTypes.has(node.type));
            }}
            onReset={() => map.current?.reset()}
          />
          <RelationshipKey />
        </div>
        {graph.orphaned.length > 0 && (
          <FilteredOut nodes={graph.orphaned} isComplete={hiddenTypes.size === 0} />
        )}
      </div>
      {timeline.units.mode !== "none" && (
        <TimelineSidebar
          timeline={timeline}
          selected={selected}
          onSelect={(id) => {
            // An id that isn't on the map at present is ignored; otherwise a note could be
            // selected that a filter or the timeline holds back.
            if (graph.nodes.some((node) => node.id === id)) setSelectedId(id);
          }}
        />
      )}
    </section>
  );
}
