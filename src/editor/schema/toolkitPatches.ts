import { AllSelection, TextSelection } from "prosemirror-state";
import { TableMap } from "prosemirror-tables";
import { clearDocument, replaceText } from "./input/replaceSelectedText";

// What the editing toolkit does otherwise than a manuscript needs. Its own code calls these methods
// from many places, so they are changed here and nowhere else, before the first editor is made.

// Whatever takes the place of selected text comes through these two: a letter, what is pasted, or
// nothing. The toolkit would lose formatting and cells where the selection crosses paragraphs.
const { replace, replaceWith } = TextSelection.prototype;
TextSelection.prototype.replace = function (tr, content) {
  replaceText(tr, this, (selection) => replace.call(selection, tr, content));
};
TextSelection.prototype.replaceWith = function (tr, node) {
  replaceText(tr, this, (selection) => replaceWith.call(selection, tr, node));
};

// When all is deleted one paragraph stays. It looks like the first one, and not like none.
const replaceAll = AllSelection.prototype.replace;
AllSelection.prototype.replace = function (tr, content) {
  clearDocument(tr, content, () => replaceAll.call(this, tr, content));
};
AllSelection.prototype.replaceWith = function (tr, node) {
  this.replace(tr);
  tr.selection.replaceWith(tr, node);
};

// In files a row may end before its table does. The toolkit takes that for damage and would add
// cells as soon as a letter is typed in the table, so it does not get to hear of it.
const getGrid = TableMap.get;
TableMap.get = (table) => {
  const grid = getGrid(table);
  const damage = grid.problems?.filter(({ type }) => type !== "missing") ?? [];
  grid.problems = damage.length > 0 ? damage : null;
  return grid;
};

// Where a row has ended there is no next cell. The toolkit would go to the table's first row.
const { nextCell } = TableMap.prototype;
TableMap.prototype.nextCell = function (...from) {
  return nextCell.apply(this, from) || null;
};
