import type {
  CodexFieldEdit,
  CodexFieldVersion,
  CodexState,
} from "../../../services/records/codex";

/** By the id of the entry. Versions are only ever added. */
export type FieldEdits = CodexState["fieldEdits"];

const NO_EDITS: CodexFieldEdit[] = [];

// An id comes from the analysis, and may be a word that every object answers to.
export const getFieldEdits = (fieldEdits: FieldEdits, entityId: string): CodexFieldEdit[] =>
  (Object.hasOwn(fieldEdits, entityId) && fieldEdits[entityId]) || NO_EDITS;

export const getCurrentVersion = (edit: CodexFieldEdit | undefined) => edit?.valuesByVersion.at(-1);

/** The same record when the field holds that value already. */
export function addFieldVersion(
  fieldEdits: FieldEdits,
  entityId: string,
  field: string,
  version: CodexFieldVersion,
): FieldEdits {
  const edits = getFieldEdits(fieldEdits, entityId);
  const current = getCurrentVersion(edits.find((edit) => edit.field === field));
  if (current && isSameValue(current, version)) return fieldEdits;
  const edit = { entityId, field, valuesByVersion: [version] };
  return { ...fieldEdits, [entityId]: addVersions(edits, edit) };
}

/** What the author wrote on this page, after what the service has. */
export function layEditsOver(stored: FieldEdits, own: FieldEdits): FieldEdits {
  const changed = Object.entries(own).map(([entityId, edits]) => [
    entityId,
    edits.reduce(addVersions, getFieldEdits(stored, entityId)),
  ]);
  return { ...stored, ...Object.fromEntries(changed) };
}

/**
 * Gives an entry what was written about another that becomes part of it. Its own texts stay the present
 * ones. The other keeps its record, in case the service refuses.
 */
export function takeEditsAlong(
  fieldEdits: FieldEdits,
  sourceId: string,
  targetId: string,
): FieldEdits {
  const before = getFieldEdits(fieldEdits, targetId);
  const edits = getFieldEdits(fieldEdits, sourceId).reduce(
    (list, edit) => addVersions(list, { ...edit, entityId: targetId }),
    before,
  );
  if (edits === before) return fieldEdits;
  return before.reduce(
    (merged, edit) => {
      const own = getCurrentVersion(edit);
      const version = own && { ...own, timestamp: Date.now() };
      return version ? addFieldVersion(merged, targetId, edit.field, version) : merged;
    },
    { ...fieldEdits, [targetId]: edits },
  );
}

/** Adds those versions of a field that are not there yet. */
function addVersions(edits: CodexFieldEdit[], added: CodexFieldEdit): CodexFieldEdit[] {
  const known = edits.find((edit) => edit.field === added.field);
  if (!known) return [...edits, added];
  const versions = added.valuesByVersion.filter(
    (version) => !known.valuesByVersion.some((one) => isSameVersion(one, version)),
  );
  if (versions.length === 0) return edits;
  const valuesByVersion = [...known.valuesByVersion, ...versions];
  return edits.map((edit) => (edit === known ? { ...known, valuesByVersion } : edit));
}

const isSameVersion = (one: CodexFieldVersion, other: CodexFieldVersion) =>
  one.timestamp === other.timestamp && isSameValue(one, other);

const isSameValue = (one: CodexFieldVersion, other: CodexFieldVersion) =>
  JSON.stringify(one.value) === JSON.stringify(other.value);
