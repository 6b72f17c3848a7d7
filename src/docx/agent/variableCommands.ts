/*
 * Keeps a document's list of template variable names and fills their placeholders in the body.
 * Setting a variable records only its name; the values come with the command that applies them,
 * which looks for {name} in the texts whether or not that name was recorded.
 */
import type { BlockContent, Document } from "../../model/document";
import { changeText } from "../../model/keptText";
import type { ParagraphContent, Run, RunContent } from "../../model/paragraph";
import { updateRecord } from "../../model/updateRecord";
import type { DocumentCommand } from "./documentCommand";
import { cloneDocument } from "./editBody";

export function executeSetVariable(
  document: Document,
  { name }: DocumentCommand<"setVariable">,
): Document {
  // A document without a list counts as having an empty one, and a name already listed is not
  // added twice.
  const names = document.templateVariables ?? [];
  return {
    ...cloneDocument(document),
    templateVariables: names.includes(name) ? names : [...names, name],
  };
}

export function executeApplyVariables(
  document: Document,
  { values }: DocumentCommand<"applyVariables">,
): Document {
  const entries = Object.entries(values);
  const fillText = (item: RunContent): RunContent => {
    if (item.type !== "text" || !item.text.includes("{")) return item;
    // Each entry works on the result of the one before: with a = "{b}" and then b = "x", the text
    // "{a}" becomes "{b}" and then "x"; with b first it would stay "{b}".
    const filled = entries.reduce(
      // A function, since a text would be searched for patterns such as "$&".
      (text, [name, value]) => text.replaceAll(`{${name}}`, () => value),
      item.text,
    );
    return filled === item.text ? item : changeText(item, filled);
  };
  const fillRun = (run: Run): Run => updateRecord(run, { content: run.content.map(fillText) });
  const fillItem = (item: ParagraphContent): ParagraphContent => {
    if (item.type === "run") return fillRun(item);
    if (item.type !== "hyperlink") return item;
    const children = item.children.map((child) => (child.type === "run" ? fillRun(child) : child));
    return updateRecord(item, { children });
  };
  // What holds no placeholder comes back as it was, so that it counts as untouched.
  const fillBlock = (block: BlockContent): BlockContent => {
    if (block.type === "paragraph") {
      return updateRecord(block, { content: block.content.map(fillItem) });
    }
    // Whatever is not a paragraph is taken as a table, and its cells go through fillBlock again,
    // so tables within cells are filled too.
    const rows = block.rows.map((row) => {
      const cells = row.cells.map((cell) =>
        updateRecord(cell, { content: cell.content.map(fillBlock) }),
      );
      return updateRecord(row, { cells });
    });
    return updateRecord(block, { rows });
  };
  return cloneDocument(document, document.package.document.content.map(fillBlock));
}
