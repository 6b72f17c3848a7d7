import "./CharacterCard.css";
import { X } from "lucide-react";
import { type CSSProperties, useEffect, useRef } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { WorldMapData } from "../../services/worldMapData";
import { CharacterProfile } from "./CharacterProfile";
import { getSelectedNodeDetails } from "./characterDetails";
import type { LiveMap } from "./createMap";
import type { StoryLink, StoryNode } from "./graph/readStory";

interface CharacterCardProps {
  book: BookRecord;
  worldMap: WorldMapData | undefined;
  /** Those on show. */
  links: readonly StoryLink[];
  node: StoryNode;
  /** How far it is open, from 0 to 1. */
  progress: number;
  map: LiveMap;
  onClose: () => void;
}

/** Opens above a character's note, and goes with it when the map is moved. */
export function CharacterCard(props: CharacterCardProps) {
  const { book, worldMap, links, node, progress, map, onClose } = props;
  const card = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let frame = 0;
    const follow = () => {
      const note = map.canvas.noteOf(node.id);
      if (note) {
        const { x } = map.canvas.toScreen(note);
        card.current?.style.setProperty("--note-x", `${Math.round(x)}px`);
      }
      frame = requestAnimationFrame(follow);
    };
    follow();
    return () => cancelAnimationFrame(frame);
  }, [map, node.id]);
  return (
    // The card is a note and keeps its colours in every theme.
    <div
      ref={card}
      className="world-map__card"
      data-theme="default"
      style={
        { "--progress": progress, pointerEvents: progress > 0.5 ? "auto" : "none" } as CSSProperties
      }
    >
      <div className="world-map__profile">
        <CharacterProfile character={getSelectedNodeDetails(node, worldMap, links)} book={book} />
      </div>
      <button type="button" aria-label="Close" onClick={onClose}>
        <X size={16} aria-hidden="true" />
      </button>
    </div>
  );
}
