/*
 * Selects words and stretches as an author would, and replaces or deletes what is selected. The
 * selection is made in the editor through `desk` or `author`, while `draft` keeps the text that
 * the editor should then hold, with one character for each position. Both therefore have to change
 * together. Where the outcome of a replacement can't be told from the drawn text,
 * `draft.selection` becomes null and nothing is replaced.
 */
import type { Author } from "./Author";
import type { Range } from "./Draft";

/** What stands between the letters, apart from the ends of paragraphs. */
const STRUCTURE = /[╔╝├┤│¦▛▟⟦⟧═◆◇▣①-⑨]/;
const WHOLE_TABLE = /╔[^╔╝]*╝/g;

/** Null where a double click selects no word. */
export async function selectWord(author: Author): Promise<Range | null> {
  const { draft } = author;
  const pos = await author.goSomewhere(2);
  const start = draft.startOfParagraph(pos);
  const paragraph = draft.text.slice(start, draft.text.indexOf("\n", start));
  const words = paragraph.matchAll(/[\p{L}\p{M}\p{N}_]+(?:['’][\p{L}\p{M}\p{N}_]+)*/gu);
  // Both ends count as inside: in "¶one two\n" the positions before "o" and after "e" both find
  // "one". Between two spaces nothing is found.
  const word = Array.from(words, ({ 0: letters, index }) => ({
    start: start + index,
    end: start + index + letters.length,
  })).find((word) => word.start <= pos && pos <= word.end);
  draft.selection = draft.isInTable(pos) ? null : (word ?? null); // there it selects the cell
  return draft.selection;
}

export async function selectStretch(author: Author): Promise<void> {
  await author.goSomewhere();
  const [key, most] = author.chance.pick([
    ["ArrowRight", 30],
    ["ArrowLeft", 30],
    ["ArrowDown", 20],
    ["ArrowUp", 20],
    ["PageDown", 4],
    ["End", 1],
    ["Home", 1],
  ] as const);
  await author.desk.press(`Shift+${key}`, author.chance.count(most));
}

/** What is selected, if it is clear what stays behind when it goes. */
export async function readReplaceable({ desk, draft }: Author): Promise<Range | null> {
  const selected = await desk.readSelection();
  desk.note(`has selected from ${selected.start} to ${selected.end}`);
  const words = draft.text.slice(selected.start, selected.end).replaceAll(WHOLE_TABLE, "");
  // A selection that holds nothing but whole tables is empty by now and counts as unclear. A table
  // edge that is left over means that the selection cuts through a table.
  const isClear = words !== "" && !STRUCTURE.test(words) && (await desk.readCells()).length === 0;
  draft.selection = isClear ? selected : null;
  return draft.selection;
}

export async function replaceSelected(author: Author): Promise<void> {
  const cells = await author.desk.readCells();
  if (cells.length > 0) await emptyCells(author, cells);
  else if (!(await readReplaceable(author))) return;
  else if (author.chance.share() < 0.5) await author.type(author.chance.words(3));
  else await author.eraseSelected("Delete");
}

async function emptyCells(author: Author, cells: readonly Range[]): Promise<void> {
  const { desk, draft } = author;
  desk.note(`has selected ${cells.length} cells`);
  await desk.press("Delete");
  const [start, end] = [cells[0]?.start ?? 0, cells.at(-1)?.end ?? 0];
  // Between n neighbouring cells stand n - 1 signs "│", so the split gives n parts. If it gives
  // more, some cells in between aren't selected.
  const isWholeTable =
    draft.text.slice(0, start).endsWith("╔├│") &&
    draft.text.slice(end).startsWith("¦┤╝") &&
    draft.text.slice(start, end).split("│").length === cells.length;
  if (isWholeTable) {
    // The three signs on either side, "╔├│" and "¦┤╝", belong to the table and go with it.
    draft.select(start - 3, end + 3);
    draft.insert("");
    await author.acceptStructure(); // it may have been the only block there
    return;
  }
  // From the last cell to the first, because a cell that shrinks from "¶One\n" to "¶\n" moves
  // everything behind it by three positions.
  for (const cell of cells.toReversed()) {
    draft.select(cell.start, cell.end);
    draft.insert("¶\n");
  }
  draft.selection = null;
}
