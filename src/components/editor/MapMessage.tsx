import type { BookRecord } from "../../services/records/bookRecord";

interface MapMessageProps {
  book: BookRecord;
  /** The analysis has found people or things, though none of them is on the map now. */
  hasNotes: boolean;
  /** They appear further on in the book. */
  comeLater: boolean;
}

/** Stands in place of the notes when there are none. */
export function MapMessage({ book, hasNotes, comeLater }: MapMessageProps) {
  if (hasNotes) {
    return (
      <div className="world-map__message">
        <p>No character connections found to display in the World Map.</p>
        {comeLater && (
          <small>They appear with the timeline at the right, as the story goes on.</small>
        )}
      </div>
    );
  }
  if (!book.manuscriptAnalysisComplete) {
    return <div className="world-map__message">Loading Graph...</div>;
  }
  return (
    <div className="world-map__message">
      <p>No world map data available.</p>
      <small>
        Re-run analysis with the <b>Worldbuilding</b> option enabled to populate the graph.
      </small>
    </div>
  );
}
