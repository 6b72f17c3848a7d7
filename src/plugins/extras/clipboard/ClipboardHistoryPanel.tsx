/*
 * Lists the copied texts with buttons to copy, insert or remove each one, and a way to clear them
 * all. The entries come from `useClipboardHistory`, and removing or clearing goes back through it,
 * so the list is redrawn from the stored history and not changed here. When the history is off or
 * empty, a short notice takes its place.
 */
import "./ClipboardHistoryPanel.css";
import { Clipboard, ClipboardCopy, TextCursorInput, X } from "lucide-react";
import type { EditorView } from "prosemirror-view";
import { useState } from "react";
import { insertPlainText } from "../../../editor/paged/text/insertPlainText";
import { Button } from "../../../ui/Button";
import { IconButton } from "../../../ui/IconButton";
import type { ClipboardEntry } from "./clipboardHistoryService";
import { formatRelative } from "./formatRelative";
import { useClipboardHistory } from "./useClipboardHistory";

/**
 * Only what is drawn is cut; the whole text is still what gets copied and inserted.
 */
const MAX_SHOWN_LENGTH = 240;

interface ClipboardHistoryPanelProps {
  editorView: EditorView | undefined;
  /** Whether copies are recorded. */
  enabled: boolean;
}

export function ClipboardHistoryPanel({ editorView, enabled }: ClipboardHistoryPanelProps) {
  // Has to stay above the early returns, as React needs the same hooks on each render.
  const { history, remove, clear } = useClipboardHistory();
  // Comes before the check for an empty list: turned off, the panel hides entries that are still
  // stored, and does not delete them.
  if (!enabled) {
    return (
      <Nothing
        reason="Clipboard history is off."
        advice="Turn it on to keep a history of your last 50 copies."
      />
    );
  }
  if (history.length === 0) {
    return (
      <Nothing reason="No copy history yet." advice="Copy some text and it'll show up here." />
    );
  }
  // `toSorted` makes a new array, so the one in React's state stays untouched. A text that is
  // copied again gets a new id, and with it a new row.
  return (
    <div className="clipboard-history">
      <ul>
        {history
          .toSorted((a, b) => b.timestamp - a.timestamp)
          .map((entry) => (
            <Entry
              key={entry.id}
              entry={entry}
              editorView={editorView}
              onRemove={() => remove(entry.id)}
            />
          ))}
      </ul>
      <ClearAll count={history.length} onClear={clear} />
    </div>
  );
}

/**
 * Asks before it clears: the first click only shows the question, and the same button then
 * cancels. After clearing, the history is empty and the panel draws the notice instead, so the
 * question goes away without being reset.
 */
function ClearAll({ count, onClear }: { count: number; onClear: () => void }) {
  const [isAsking, setAsking] = useState(false);
  const entries = count === 1 ? "entry" : "entries";
  return (
    <footer>
      {isAsking && (
        <>
          <p>{`Clear all ${count} clipboard history ${entries}? This cannot be undone.`}</p>
          <Button onClick={onClear}>Clear all</Button>
        </>
      )}
      <Button variant="ghost" onClick={() => setAsking(!isAsking)}>
        {isAsking ? "Cancel" : "Clear all"}
      </Button>
    </footer>
  );
}

const Nothing = ({ reason, advice }: { reason: string; advice: string }) => (
  <div className="clipboard-nothing">
    <Clipboard size={28} aria-hidden="true" />
    <p>{reason}</p>
    <p>{advice}</p>
  </div>
);

interface EntryProps {
  entry: ClipboardEntry;
  editorView: EditorView | undefined;
  onRemove: () => void;
}

function Entry({ entry: { text, timestamp }, editorView, onRemove }: EntryProps) {
  // The system may refuse.
  const copy = () => navigator.clipboard?.writeText(text).catch(() => {});
  // Does nothing when no editor is open. The state is read at the click, so the text goes into the
  // document as it is then.
  const insert = () => editorView?.dispatch(insertPlainText(editorView.state, text));
  // A text of 240 stays whole; one of 241 is cut to 240 and gets an ellipsis. The title shows all
  // of it.
  const isLong = text.length > MAX_SHOWN_LENGTH;
  return (
    <li>
      <div title={text}>
        <p>{isLong ? `${text.slice(0, MAX_SHOWN_LENGTH)}…` : text}</p>
        <small>{formatRelative(timestamp)}</small>
      </div>
      <IconButton label="Copy to clipboard" onClick={copy}>
        <ClipboardCopy size={16} />
      </IconButton>
      <IconButton label="Insert at cursor" onClick={insert}>
        <TextCursorInput size={16} />
      </IconButton>
      <IconButton label="Remove from history" onClick={onRemove}>
        <X size={16} />
      </IconButton>
    </li>
  );
}
