/*
 * Copies cell selections from drawn tables as clipboard HTML, pastes them in three places and logs
 * the resulting drawings for reading. The places are the same selection, a cursor in its first
 * cell and a larger table.
 */
import { EditorView } from "prosemirror-view";
import { __pastedCells } from "prosemirror-tables";
import { expect, test } from "vitest";
import { drawnTable, drawTable, stateAt } from "./testTables";

test.each([
  ["a b / c d", "a…d"], ["a b / c d", "a…b"], ["a b / c d", "a…c"], ["a b / c d", "a…a"],
  ["a a b / c d e", "a…d"], ["a a b / c d e", "a…a"], ["a b / a c", "a…a"], ["a b / a c / d e", "a…a"], ["a b / a c / d e", "a…c"], ["a b / a c / d e", "a…e"],
  ["a b b / c b b / d e f", "b…b"], ["a b b / c b b / d e f", "a…b"],
])("%s copy %s", (drawing, place) => {
  const table = drawnTable(drawing);
  const view = new EditorView(document.body, { state: stateAt(table, place) });
  // The HTML is made by the view itself, as in a real copy.
  const { dom } = view.serializeForClipboard(view.state.selection.content());
  const html = dom.innerHTML;
  
  console.log(place, html.replace(/ (style|data-attrs|class)="[^"]*"/g, ""), "|");
  // Returning false lets the paste go on as usual after the slice has been logged.
  view.setProps({ handlePaste: (_v, _e, slice) => { console.log(slice.toString(), "|", __pastedCells(slice)?.rows.map(String).join(" / ")); return false; } });
  view.pasteHTML(html);
  const same = drawTable(view.state.doc.child(1));
  // Of "a…d" only "a" is left, so this paste meets a cursor instead of selected cells.
  view.updateState(stateAt(table, place.split("…")[0]!));
  view.pasteHTML(html);
  const atCursor = drawTable(view.state.doc.child(1));
  // This target has no merged cells, and "6" has neighbours on all sides.
  view.updateState(stateAt(drawnTable("1 2 3 4 / 5 6 7 8 / 9 x y z"), "6"));
  view.pasteHTML(html);
  const other = drawTable(view.state.doc.child(1));
  console.log(drawing, place, "|", same, "|", atCursor, "|", other, same === drawing ? "" : "DIFF");
  view.destroy();
});
