import type { DocxPackage, Endnote, Footnote } from "./document";
import type { AbstractNumbering, NumberingInstance } from "./numberingDefinitions";
import type { Style, StyleDefinitions } from "./styleDefinitions";
import { updateRecord } from "./updateRecord";

export const NO_STYLES: StyleDefinitions = { styles: [] };

/** What text names and its book defines elsewhere. */
export type Definitions = Readonly<{
  styles?: readonly Style[];
  abstractNums?: readonly AbstractNumbering[];
  nums?: readonly NumberingInstance[];
  footnotes?: readonly Footnote[];
  endnotes?: readonly Endnote[];
}>;

/** The parts of a book with those of the definitions that they lack; the very same when they lack none. */
export function addDefinitions(parts: DocxPackage, added: readonly Definitions[]): DocxPackage {
  if (added.length === 0) return parts;
  /** The present records with those in `list` that have another id. */
  function extend<Item>(
    present: readonly Item[] | undefined,
    id: keyof Item,
    list: (one: Definitions) => readonly Item[] | undefined,
  ): readonly Item[] | undefined {
    const missing = new Map(
      added.flatMap((one) => list(one) ?? []).map((item) => [item[id], item]),
    );
    for (const item of present ?? []) missing.delete(item[id]);
    return missing.size > 0 ? [...(present ?? []), ...missing.values()] : present;
  }
  const { styles, numbering, footnotes, endnotes } = parts;
  const { nums, abstractNums } = numbering;
  const allStyles = extend(styles?.styles, "styleId", (one) => one.styles);
  return updateRecord(parts, {
    styles: allStyles && updateRecord(styles ?? NO_STYLES, { styles: allStyles }),
    numbering: updateRecord(numbering, {
      nums: extend(nums, "numId", (one) => one.nums),
      abstractNums: extend(abstractNums, "abstractNumId", (one) => one.abstractNums),
    }),
    footnotes: extend(footnotes, "id", (one) => one.footnotes),
    endnotes: extend(endnotes, "id", (one) => one.endnotes),
  });
}
