import type { CodexFieldEdit } from "../../../services/records/codex";

/** What the author wrote into the same fields of two entries that become one, by field. */
export function joinOwnTexts(
  target: readonly CodexFieldEdit[] = [],
  source: readonly CodexFieldEdit[] = [],
): Map<string, string> {
  const own = new Map(target.map((edit) => [edit.field, currentText(edit)]));
  return new Map(
    source.flatMap((edit) => {
      const before = own.get(edit.field);
      const added = currentText(edit);
      return before && added && !before.includes(added)
        ? [[edit.field, `${before}\n\n${added}`] as const]
        : [];
    }),
  );
}

function currentText({ valuesByVersion }: CodexFieldEdit): string {
  const value = valuesByVersion.at(-1)?.value;
  return typeof value === "string" ? value.trim() : "";
}
