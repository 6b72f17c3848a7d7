/*
 * Shows the events of the story in the order given, each with its progress, a coloured type, a
 * summary and buttons for the characters involved. The events come either from the world map or
 * from the story pages, as the map's `isToldByPages` decides. Character ids are matched to codex
 * entries, and a press on a name hands that entry to `onOpen`.
 */
import "./TimelineView.css";
import type { WorldMapData } from "../../../services/worldMapData";
import { useStoryPages } from "../../storyPages/useStoryPages";
import type { CodexEntry } from "../entries/CodexEntry";
import { EmptyView } from "./EmptyView";
import { TypeDot } from "./TypeDot";

/** By the type of an event. */
const TYPE_COLORS = new Map(
  Object.entries({
    conflict: "#dc2626",
    tension: "#d97706",
    reconciliation: "#059669",
    romance: "#db2777",
    trauma: "#9a3412",
    realization: "#4f46e5",
    action: "#0f172a",
  }),
);
/**
 * For events without a type and for types that `TYPE_COLORS` doesn't list; the lookup heeds letter
 * case.
 */
const NEUTRAL_COLOR = "#9ca3af";

interface TimelineViewProps {
  worldMap: WorldMapData | undefined;
  entries: readonly CodexEntry[];
  onOpen: (entry: CodexEntry) => void;
}

/** What happens in the story, and to whom. */
export function TimelineView({ worldMap = {}, entries, onOpen }: TimelineViewProps) {
  const onPages = useStoryPages();
  // `timeline` goes before `events` even when it is an empty list, since only null or undefined
  // lets the next one in.
  const told = worldMap.timeline ?? worldMap.events ?? [];
  // While `onPages` is undefined the map's own events stand in. When it is null, `events` becomes
  // undefined and nothing is drawn, not even the note that there are no events.
  const events = worldMap.isToldByPages && onPages !== undefined ? onPages?.timeline : told;
  if (!events) return null;
  if (events.length === 0) {
    return (
      <EmptyView title="No timeline events yet">
        Run a worldbuilding analysis to populate the Codex with timeline events and character
        involvement.
      </EmptyView>
    );
  }
  // Saves a search through all entries for each character of each event.
  const entryById = new Map(entries.map((entry) => [entry.id, entry]));
  return (
    <ol className="codex-view codex-timeline">
      {events.map(({ progress, type = "neutral", summary, involvedCharacterIds }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: events have nothing else, and stay in place.
        <li key={index}>
          <small>{showProgress(progress)}</small>
          <div>
            <b className="codex-event" style={{ color: TYPE_COLORS.get(type) ?? NEUTRAL_COLOR }}>
              <i className="codex-dot" />
              <span className="ui-caps">{type}</span>
            </b>
            <p>{summary}</p>
            {(involvedCharacterIds ?? []).map((id) => {
              // An id without an entry is passed over, so a character missing from the codex
              // leaves no empty button.
              const entry = entryById.get(id);
              return (
                entry && (
                  <button
                    key={id}
                    type="button"
                    className="codex-chip"
                    onClick={() => onOpen(entry)}
                  >
                    <TypeDot type={entry.type} size={6} />
                    {entry.name}
                  </button>
                )
              );
            })}
          </div>
        </li>
      ))}
    </ol>
  );
}

/** Analyses write what they like. */
function showProgress(progress: unknown): string {
  // Whatever isn't a number counts as 0, even the text "50". The rest is held between 0 and 100
  // and rounded: 37.6 gives "38%", 140 gives "100%".
  const percent = typeof progress === "number" && !Number.isNaN(progress) ? progress : 0;
  return `${Math.round(Math.min(Math.max(percent, 0), 100))}%`;
}
