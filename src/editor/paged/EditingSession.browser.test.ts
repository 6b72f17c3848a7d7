/*
 * Checks that the selecting calls of an EditingSession give a node or cell selection only where a
 * picture or cells stand, and a text selection otherwise. Each case fills a new session with the
 * same blocks first, as its positions count from them.
 */
import { expect, test } from "vitest";
import { schema } from "../schema/schema";
import { row } from "../schema/testDocs";
import { EditingSession } from "./EditingSession";

/**
 * The letters take 1 to 3, the picture stands at 3 and the text ends at 4, so 5 and 0 move to 4
 * and 1.
 */
const TEXT = schema.node("paragraph", null, [
  schema.text("ab"),
  schema.node("image", { src: "data:," }),
]);

/** The table begins behind the paragraph at 5, and its cells at 7 and 12. */
const BLOCKS = [TEXT, row("c", "d")];

test.each<[string, (session: EditingSession) => void, object]>([
  ["a picture", (session) => session.setNodeSelection(3), { type: "node", anchor: 3 }],
  ["a place", (session) => session.setNodeSelection(2), { type: "text", anchor: 2, head: 2 }],
  ["cells", (session) => session.setCellSelection(7, 12), { type: "cell", anchor: 7, head: 12 }],
  ["text", (session) => session.setCellSelection(1, 2), { type: "text", anchor: 1, head: 2 }],
  ["text near by", (session) => session.setSelection(5, 0), { type: "text", anchor: 4, head: 1 }],
])("selects %s where that is what stands there", (_what, select, expected) => {
  const session = new EditingSession({ document: null });
  session.createView(document.createElement("div"));
  const state = session.getState();
  if (state) session.dispatch(state.tr.replaceWith(0, state.doc.content.size, BLOCKS));
  select(session);
  expect(session.getState()?.selection.toJSON()).toEqual(expected);
  session.destroyView();
});
