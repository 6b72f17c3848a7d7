/*
 * Lists an entry's edits in the order given, one line per field: a badge with the number of
 * versions, the time and field of the current version, and its value. All of it is read from
 * `edits`, and nothing can be changed here.
 */
import { getCurrentVersion } from "../../../services/codexNotes/fieldEdits";
import type { CodexFieldEdit } from "../../../services/records/codex";
import { showValue } from "../entries/fieldValues";
import { ProvenanceBadge } from "./ProvenanceBadge";

/** When each field was last written in, and how often. */
export const EntryHistory = ({ edits }: { edits: readonly CodexFieldEdit[] }) => (
  <section>
    <h4 className="ui-caps">History · this entry</h4>
    <ul className="codex-history">
      {edits.map((edit) => {
        // An edit without a current version gets no line.
        const current = getCurrentVersion(edit);
        return (
          current && (
            <li key={edit.field}>
              <ProvenanceBadge provenance={current.provenance}>
                v{edit.valuesByVersion.length}
              </ProvenanceBadge>
              <small>
                {new Date(current.timestamp).toLocaleString()} · {edit.field}
              </small>
              <em>{showValue(current.value)}</em>
            </li>
          )
        );
      })}
    </ul>
  </section>
);
