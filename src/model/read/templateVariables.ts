import type { BlockContent } from "../document";
import { getParagraphFullText } from "../paragraphText";
import type { Table } from "../table";

export const TEMPLATE_VARIABLE_REGEX = /\{([A-Za-z_][A-Za-z0-9_.-]*)\}/g;

/** The names of the placeholders in a text, such as `{first_name}`, each once. */
export const extractTemplateVariables = (text: string): string[] =>
  unique([...text.matchAll(TEMPLATE_VARIABLE_REGEX)].flatMap(([, name]) => name ?? []));

/** The same for the text of blocks; a placeholder may be spread over the runs of one paragraph. */
export const extractAllTemplateVariables = (blocks: readonly BlockContent[]): string[] =>
  unique(
    blocks.flatMap((block) =>
      block.type === "table"
        ? extractTableVariables(block)
        : extractTemplateVariables(getParagraphFullText(block)),
    ),
  );

const extractTableVariables = (table: Table): string[] =>
  table.rows.flatMap((row) =>
    row.cells.flatMap((cell) => extractAllTemplateVariables(cell.content)),
  );

const unique = (names: readonly string[]) => [...new Set(names)];
