/*
 * Draws the side panel from the state in `timeline` and keeps no copy of the position or of
 * whether it plays. The controls send changes out through `goTo`, `togglePlaying` and
 * `setStepSeconds`, and a click on a recent note goes to `onSelect`. The interval field alone has
 * state of its own, a draft while someone types. `units` says whether places are chapters or
 * pages, and `view` what has appeared by the position.
 */
import "./TimelineSidebar.css";
import { Pause, Play } from "lucide-react";
import { type CSSProperties, useMemo, useState } from "react";
import { Button } from "../../../ui/Button";
import { Tooltip } from "../../../ui/Tooltip";
import { NODE_TYPES } from "../graph/nodeTypes";
import type { StoryNode } from "../graph/readStory";
import { TypeSwatch } from "../TypeSwatch";
import { selectedMentionSummary } from "./noteMentions";
import type { TimelineEntry } from "./timelineEntries";
import { LONGEST_STEP_S, SHORTEST_STEP_S, type Timeline } from "./useTimeline";

interface TimelineSidebarProps {
  timeline: Timeline;
  /**
   * With null the box about the selected note is left out.
   */
  selected: StoryNode | null;
  onSelect: (id: string) => void;
}

/** Leads through the book, and tells what has come into the story so far. */
export function TimelineSidebar({ timeline, selected, onSelect }: TimelineSidebarProps) {
  const { units, view } = timeline;
  const isChapterwise = units.mode === "chapter";
  return (
    <aside className="world-map__timeline" aria-label="Timeline">
      <TimelineControls timeline={timeline} />
      <div className="world-map__story">
        {isChapterwise && (
          <p className="world-map__box">
            Using chapter-level entity data, so notes appear when they are first mentioned in a
            chapter.
          </p>
        )}
        {selected && <SelectedNote name={selected.name} units={units} />}
        <h3>Notes In View</h3>
        <ul className="world-map__counts">
          {NODE_TYPES.map((type) => (
            <li key={type}>
              <TypeSwatch type={type} />
              {type}
              <b>{view.countsByType[type]}</b>
            </li>
          ))}
        </ul>
        <h3>Recently Introduced</h3>
        {view.latest.length > 0 ? (
          <ul className="world-map__latest">
            {view.latest.map((entry) => (
              <li key={entry.id}>
                <button type="button" onClick={() => onSelect(entry.id)}>
                  <TypeSwatch type={entry.type} />
                  <span>{entry.name}</span>
                  <small>{describeIntroduction(entry, isChapterwise)}</small>
                </button>
              </li>
            ))}
          </ul>
        ) : (
          <p className="world-map__box">No notes have appeared by this point.</p>
        )}
      </div>
    </aside>
  );
}

function TimelineControls({ timeline }: { timeline: Timeline }) {
  const { units, position, progress, isPlaying, stepSeconds, view } = timeline;
  // Mode "none" also reads as "Page". Where the count is 1 there is nowhere to go, and the play
  // button is disabled.
  const unit = units.mode === "chapter" ? "Chapter" : "Page";
  const playLabel = isPlaying ? "Pause timeline" : "Play timeline";
  return (
    <header>
      <div className="world-map__place">
        <h2>Timeline</h2>
        <b>{view.visible.length}</b>
        <small>{`${unit} ${position} of ${units.count}`}</small>
        <small>visible</small>
      </div>
      <input
        type="range"
        aria-label="Book timeline position"
        min={1}
        max={units.count}
        value={position}
        style={{ "--progress": progress } as CSSProperties}
        onChange={({ target }) => timeline.goTo(target.valueAsNumber)}
      />
      <div className="world-map__ends">
        <span>Start</span>
        <span>{Math.round(progress * 100)}%</span>
        <span>Finish</span>
      </div>
      <div className="world-map__play">
        <Tooltip content={playLabel}>
          <Button
            size="icon"
            aria-label={playLabel}
            disabled={units.count === 1}
            onClick={timeline.togglePlaying}
          >
            {isPlaying ? <Pause size={14} /> : <Play size={14} />}
          </Button>
        </Tooltip>
        Every
        <StepField seconds={stepSeconds} onChange={timeline.setStepSeconds} />
        sec
      </div>
    </header>
  );
}

/** Shows what is being typed, and otherwise what came of it: the interval has its limits. */
function StepField({ seconds, onChange }: { seconds: number; onChange: (s: number) => void }) {
  // null means that nobody is typing, and the field shows `seconds`. An empty text is a draft too,
  // hence the `??` below: with `||` the old number would spring back as soon as the field is
  // cleared.
  const [draft, setDraft] = useState<string | null>(null);
  return (
    <input
      type="number"
      className="ui-input"
      aria-label="Timeline autoplay interval in seconds"
      min={SHORTEST_STEP_S}
      max={LONGEST_STEP_S}
      step={0.25}
      value={draft ?? seconds}
      onChange={({ target }) => {
        setDraft(target.value);
        // An emptied field sends Number("") = 0, and `min` and `max` do not stop typed values, so
        // `onChange` has to expect numbers outside the limits.
        onChange(Number(target.value));
      }}
      onBlur={() => setDraft(null)}
    />
  );
}

function SelectedNote({ name, units }: { name: string; units: Timeline["units"] }) {
  // The search goes through all units of the book, so it runs again when the name or the units
  // change, and not on every render.
  const summary = useMemo(() => selectedMentionSummary(name, units), [name, units]);
  return (
    <div className="world-map__box">
      <small>Selected</small>
      <b>{name}</b>
      <span>{summary}</span>
    </div>
  );
}

function describeIntroduction(entry: TimelineEntry, isChapterwise: boolean): string {
  const { firstPosition, hasKnownFirstPosition } = entry;
  const unit = isChapterwise ? "chapter" : "page";
  // Has to come before `firstPosition` is used: that is 1 for a note whose place is unknown, and
  // would read as "Introduced on page 1".
  if (!hasKnownFirstPosition) return `Visible from start; exact ${unit} unknown`;
  return `Introduced ${isChapterwise ? "in" : "on"} ${unit} ${firstPosition}`;
}
