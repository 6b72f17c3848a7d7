/*
 * Lists the pauses of the running session from the shared session state, each with its number, its
 * length in seconds and, if there was any, the text around it.
 */
import { countOf } from "../../../model/countOf";
import { useWritingIntelligenceState } from "../session/writingSession";

/** Where the author paused in this session. */
export function HeatmapTab() {
  // New pauses are added at the end, so an index keeps belonging to the same pause and can serve
  // as key and number.
  const { pauseEvents } = useWritingIntelligenceState();
  const count = pauseEvents.length;
  if (count === 0) {
    return (
      <p className="writing-empty">
        No hesitation zones recorded yet.
        <br />
        Pauses longer than 3 s will appear here.
      </p>
    );
  }
  // Lengths are shown to a tenth of a second: 12,345 ms reads "12.3 s".
  return (
    <section>
      <h3>{countOf(count, "pause")} recorded</h3>
      <ul className="writing-list" style={{ maxHeight: 256 }}>
        {pauseEvents.map(({ durationMs, textContext }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a pause keeps its number.
          <li key={index} className="writing-pause">
            <span>Pause #{index + 1}</span>
            <span className="writing-figure">{(durationMs / 1000).toFixed(1)} s</span>
            {textContext && <em>"…{textContext}…"</em>}
          </li>
        ))}
      </ul>
    </section>
  );
}
