/*
 * Shows the selected entry with its title, fields, history and the ways to leave or manage it. The
 * entry and its edits come from the store, and an edit goes straight back there through
 * `applyFieldEdit`, which draws the view again with the new version. The parts drawn here hold no
 * state of their own, so what they show follows from the props.
 */
import { countOf } from "../../../model/countOf";
import "./EditView.css";
import { getFieldEdits } from "../../../services/codexNotes/fieldEdits";
import { Button } from "../../../ui/Button";
import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexStore } from "../notebook/CodexStore";
import type { CodexActions } from "../useCodexActions";
import type { CodexViewProps } from "./CodexViewProps";
import { EmptyView } from "./EmptyView";
import { EntryFields } from "./EntryFields";
import { EntryHistory } from "./EntryHistory";
import { ManageEntry } from "./ManageEntry";
import { ProvenanceBadge } from "./ProvenanceBadge";
import { TypeDot } from "./TypeDot";

export function EditView({ store, entries, actions }: CodexViewProps) {
  const entry = store.selectedEntity;
  // The selection is an id looked up among the present entries, so this also happens when the
  // selected entry has gone from the list, for instance after a new analysis.
  if (!entry) {
    return (
      <EmptyView title="Nothing selected">
        Pick an entry from the List view to edit it here.
      </EmptyView>
    );
  }
  // Another entry begins at its top, with nothing chosen.
  return <OpenEntry key={entry.id} {...{ store, entries, actions, entry }} />;
}

function OpenEntry({ entry, store, entries, actions }: CodexViewProps & { entry: CodexEntry }) {
  // A list with one record for each edited field, empty when the author has written nothing about
  // this entry.
  const edits = getFieldEdits(store.fieldEdits, entry.id);
  return (
    <article className="codex-view codex-entry">
      <Button variant="ghost" size="small" onClick={() => store.setViewMode("list")}>
        ← Back to list
      </Button>
      <EntryTitle entry={entry} edits={edits} />
      <EntryFields entry={entry} edits={edits} onEdit={store.applyFieldEdit} />
      {edits.length > 0 && <EntryHistory edits={edits} />}
      <JumpTo entry={entry} store={store} actions={actions} />
      <ManageEntry entry={entry} entries={entries} actions={actions} />
    </article>
  );
}

type Edits = ReturnType<typeof getFieldEdits>;

function EntryTitle({ entry, edits }: { entry: CodexEntry; edits: Edits }) {
  // The values in `detail` may be of other types, so the role is shown only when it is text.
  const { name, type, summary, detail } = entry;
  // The times of all versions of all fields in one list, since the latest change may be in any
  // field.
  const times = edits.flatMap((edit) => edit.valuesByVersion.map(({ timestamp }) => timestamp));
  // `Math.max` of nothing is -Infinity, which makes an invalid date, so an entry without edits
  // gives false here and reads "never". The count beside it is of fields and not of versions: a
  // role that was changed three times is one field edit.
  const lastEdited = edits.length > 0 && new Date(Math.max(...times)).toLocaleDateString();
  return (
    <header>
      <p className="ui-caps">
        <TypeDot type={type} /> {type}
        {typeof detail.role === "string" && ` · ${detail.role}`}
      </p>
      <h3>{name}</h3>
      <p className="codex-entry__facts">
        <ProvenanceBadge provenance="user">Codex</ProvenanceBadge> · Last edited{" "}
        {lastEdited || "never"}
        {edits.length > 0 && ` · ${countOf(edits.length, "field edit")}`}
      </p>
      {summary && <em>{summary}</em>}
    </header>
  );
}

interface JumpToProps {
  entry: CodexEntry;
  store: CodexStore;
  actions: CodexActions;
}

/**
 * The first button moves the text in the editor and leaves this view open. The other two change
 * the view but not the selection, so a question asked in the chat is sent with this entry as its
 * subject.
 */
const JumpTo = ({ entry, store, actions }: JumpToProps) => (
  <section>
    <h4 className="ui-caps">Jump to</h4>
    <div className="codex-buttons">
      <Button size="small" onClick={() => actions.goToFirstMention(entry)}>
        First mention ¶
      </Button>
      <Button size="small" onClick={() => store.setViewMode("timeline")}>
        Timeline
      </Button>
      <Button size="small" onClick={() => store.setViewMode("chat")}>
        Ask What-If
      </Button>
    </div>
  </section>
);
