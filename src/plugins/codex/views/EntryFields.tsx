/*
 * Shows one entry's fields, grouped under section headings, with text fields open to editing and
 * the others drawn as chips. The stored edits are matched to the default fields by key, and a
 * current edited version takes the place of the extracted value. Typed text goes back up through
 * `onEdit` together with the entry's id and the field's key; nothing is stored here, so a change
 * shows once new `edits` come down.
 */
import { useId } from "react";
import { countOf } from "../../../model/countOf";
import { getCurrentVersion } from "../../../services/codexNotes/fieldEdits";
import type { CodexFieldEdit } from "../../../services/records/codex";
import type { CodexEntry } from "../entries/CodexEntry";
import { ALWAYS_SHOW_FIELDS, type CodexField, DEFAULT_FIELDS } from "../entries/codexFields";
import { hasValue, showValue } from "../entries/fieldValues";
import type { CodexStore } from "../notebook/CodexStore";
import { FieldBox } from "./FieldBox";
import { ProvenanceBadge } from "./ProvenanceBadge";

interface EntryFieldsProps {
  entry: CodexEntry;
  edits: readonly CodexFieldEdit[];
  onEdit: CodexStore["applyFieldEdit"];
}

/** What is known of an entry. The author's word counts before that of the analysis. */
export function EntryFields({ entry, edits, onEdit }: EntryFieldsProps) {
  // Undefined when the field has no edit; the extracted value then stands.
  const findEdit = ({ key }: CodexField) => edits.find((edit) => edit.field === key);
  // A field without an extracted value still stays when it has an edit, so one the author has
  // written in doesn't drop out of the list.
  const shown = DEFAULT_FIELDS.filter(
    (field) =>
      ALWAYS_SHOW_FIELDS.has(field.key) || findEdit(field) || hasValue(entry.detail[field.key]),
  );
  // A set keeps the order of first appearance, so sections follow the order of the shown fields,
  // and one without shown fields gets no heading.
  const sections = [...new Set(shown.map(({ section }) => section))];
  return sections.map((section) => {
    const fields = shown.filter((field) => field.section === section);
    return (
      <section key={section}>
        <h4 className="ui-caps">
          {section} <small>{countOf(fields.length, "field")}</small>
        </h4>
        {fields.map((field) => (
          <EntryField
            key={field.key}
            field={field}
            edit={findEdit(field)}
            extracted={entry.detail[field.key]}
            onChange={(text, begunAt) => onEdit(entry.id, field.key, text, "user", begunAt)}
          />
        ))}
      </section>
    );
  });
}

interface EntryFieldProps {
  field: CodexField;
  edit: CodexFieldEdit | undefined;
  extracted: unknown;
  onChange: (text: string, begunAt: number) => void;
}

function EntryField({ field, edit, extracted, onChange }: EntryFieldProps) {
  const id = useId();
  const current = getCurrentVersion(edit);
  // The test is for a version, not for its value: a text the author has emptied stays empty
  // instead of falling back to the extracted one.
  const value = current ? current.value : extracted;
  const isOwn = current?.provenance === "user" || current?.provenance === "suggested";
  // A version of any other provenance, or none at all, is labelled as extracted.
  const provenance = isOwn ? current.provenance : "extracted";
  return (
    <div className="codex-field">
      <p className="ui-caps">
        {field.kind === "text" ? <label htmlFor={id}>{field.label}</label> : field.label}
        {(isOwn || hasValue(value)) && <ProvenanceBadge provenance={provenance} />}
      </p>
      {field.kind === "text" ? (
        <FieldBox
          id={id}
          text={showValue(value)}
          placeholder={`Add ${field.label.toLowerCase()}…`}
          onChange={onChange}
        />
      ) : (
        <Tags value={value} />
      )}
    </div>
  );
}

/**
 * Values that read the same are shown once, since the text is also the React key. An empty list,
 * or a value that is no array, gives "none".
 */
const Tags = ({ value }: { value: unknown }) =>
  Array.isArray(value) && value.length > 0 ? (
    <div className="codex-chips">
      {[...new Set(value.map(showValue))].map((tag) => (
        <span key={tag} className="codex-chip">
          {tag}
        </span>
      ))}
    </div>
  ) : (
    <em>none</em>
  );
