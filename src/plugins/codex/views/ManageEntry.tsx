/*
 * Offers the two actions that change an entry as a whole: taking another entry into it, and
 * deleting it. Each keeps its own small state, a chosen source or an open question, and calls
 * `actions` only on a second, deliberate press. Merging is offered only when there is more than
 * one entry.
 */
import { useMemo, useState } from "react";
import { Button } from "../../../ui/Button";
import { SelectField } from "../../../ui/select/SelectField";
import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexActions } from "../useCodexActions";

interface ManageEntryProps {
  entry: CodexEntry;
  entries: readonly CodexEntry[];
  actions: CodexActions;
}

export function ManageEntry({ entry, entries, actions }: ManageEntryProps) {
  return (
    <section>
      <h4 className="ui-caps">Manage</h4>
      {entries.length > 1 && <MergeInto entry={entry} entries={entries} actions={actions} />}
      <DeleteEntry name={entry.name} onDelete={() => actions.remove(entry)} />
    </section>
  );
}

function MergeInto({ entry, entries, actions }: ManageEntryProps) {
  const [sourceId, setSourceId] = useState("");
  // Looked up anew at each drawing: if the chosen entry has gone from the list, the field falls
  // back to its prompt and the button is disabled.
  const source = entries.find(({ id }) => id === sourceId);
  // The prompt is an option with an empty value and stays first, as only the entries after it are
  // sorted. The entry itself is left out by identity, so `entry` must be the very object held in
  // `entries`.
  const options = useMemo(
    () => [
      { value: "", label: `Merge an entry into ${entry.name}…` },
      ...entries
        .filter((other) => other !== entry)
        .map(({ id, name, type }) => ({ value: id, label: `${name} (${type})` }))
        .sort((a, b) => a.label.localeCompare(b.label)),
    ],
    [entry, entries],
  );
  return (
    <div className="codex-buttons">
      <SelectField
        aria-label={`Merge an entry into ${entry.name}`}
        options={options}
        value={source ? sourceId : ""}
        onChange={setSourceId}
      />
      <Button
        disabled={!source}
        onClick={() => {
          // The chosen entry goes into the one on display, not the other way round.
          if (source) actions.merge(source, entry);
          setSourceId("");
        }}
      >
        Merge
      </Button>
    </div>
  );
}

function DeleteEntry({ name, onDelete }: { name: string; onDelete: () => void }) {
  // The first button only opens the question; `onDelete` runs from the second, and Cancel leads
  // back.
  const [isAsking, setAsking] = useState(false);
  if (!isAsking) return <Button onClick={() => setAsking(true)}>Delete entry…</Button>;
  return (
    <div className="codex-buttons">
      <p>Delete {name}? This can't be undone.</p>
      <Button className="codex-delete" onClick={onDelete}>
        Delete
      </Button>
      <Button onClick={() => setAsking(false)}>Cancel</Button>
    </div>
  );
}
