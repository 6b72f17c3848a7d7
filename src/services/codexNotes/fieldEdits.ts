import type { CodexFieldEdit, CodexFieldVersion, CodexState } from "../records/codex";

/** By the id of the entry. Versions are only ever added; the one that is being written changes. */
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
      if (!own) return merged;
      const { value, provenance } = own;
      const version = { value, provenance, timestamp: Date.now() };
      return addFieldVersion(merged, targetId, edit.field, version);
    },
    { ...fieldEdits, [targetId]: edits },
  );
}

/** Adds those versions of a field that are not there yet. */
function addVersions(edits: CodexFieldEdit[], added: CodexFieldEdit): CodexFieldEdit[] {
  const known = edits.find((edit) => edit.field === added.field);
  if (!known) return [...edits, added];
  const valuesByVersion = added.valuesByVersion.reduce(addVersion, known.valuesByVersion);
  if (valuesByVersion === known.valuesByVersion) return edits;
  return edits.map((edit) => (edit === known ? { ...known, valuesByVersion } : edit));
}

/** Of what was written in one stay in the box, only the last is a version. */
function addVersion(versions: CodexFieldVersion[], added: CodexFieldVersion): CodexFieldVersion[] {
  const known = versions.find((one) => isSameVersion(one, added));
  if (!known) return [...versions, added];
  if (known.timestamp >= added.timestamp) return versions;
  return versions.map((one) => (one === known ? added : one));
}

const isSameVersion = (one: CodexFieldVersion, other: CodexFieldVersion) =>
  one.begunAt === undefined
    ? one.timestamp === other.timestamp && isSameValue(one, other)
    : one.begunAt === other.begunAt;

const isSameValue = (one: CodexFieldVersion, other: CodexFieldVersion) =>
  JSON.stringify(one.value) === JSON.stringify(other.value);
