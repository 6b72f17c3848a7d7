/**
 * Fixes which details an entry can have and how they are presented. The keys are those of an
 * entry's detail record, and the table gives each one a label, a section and a kind. A new detail
 * needs its key in the union before a row can use it, and the compiler does not notice a key that
 * has no row.
 */
export type CodexFieldKey =
  | "description"
  | "role"
  | "nationality"
  | "traits"
  | "significance"
  | "appearance"
  | "personality"
  | "age"
  | "sex"
  | "mbti"
  | "alignment"
  | "interests"
  | "aliases";

/**
 * section is plain text, so a slip in it makes another section without a compiler error, whereas a
 * slip in key or kind is caught.
 */
export interface CodexField {
  key: CodexFieldKey;
  label: string;
  section: string;
  /** Tags are shown and not written in. */
  kind: "text" | "tags";
}

/** What an entry tells, in the order in which it is shown. */
export const DEFAULT_FIELDS: readonly CodexField[] = [
  { key: "description", label: "Description", section: "Identity", kind: "text" },
  { key: "role", label: "Role", section: "Identity", kind: "text" },
  { key: "nationality", label: "Nationality", section: "Identity", kind: "text" },
  { key: "traits", label: "Traits", section: "Identity", kind: "tags" },
  { key: "significance", label: "Significance", section: "Identity", kind: "text" },
  { key: "appearance", label: "Appearance", section: "Appearance & personality", kind: "text" },
  { key: "personality", label: "Personality", section: "Appearance & personality", kind: "text" },
  { key: "age", label: "Age", section: "Profile", kind: "text" },
  { key: "sex", label: "Sex", section: "Profile", kind: "text" },
  { key: "mbti", label: "MBTI", section: "Profile", kind: "text" },
  { key: "alignment", label: "Alignment", section: "Profile", kind: "text" },
  { key: "interests", label: "Interests", section: "Profile", kind: "tags" },
  { key: "aliases", label: "Also known as", section: "Profile", kind: "tags" },
];

/** To be written in even when the analysis says nothing. */
export const ALWAYS_SHOW_FIELDS: ReadonlySet<CodexFieldKey> = new Set([
  "description",
  "role",
  "significance",
]);
