/*
 * Sends synthetic drag events to a real editor view in a browser and checks the class on the
 * editor, the default action and the ghost. The same events go out first with a text cursor and
 * then with the image selected.
 */
import { NodeSelection } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, test, vi } from "vitest";
import { schema } from "../schema";
import { p, stateOf } from "../testDocs";

test("only a selected image is dragged with its outline, and as a move", () => {
  const src = "data:image/gif;base64,R0lGODlhAQABAAAAACw=";
  const state = stateOf(p({}, "one|", schema.node("image", { src, width: 0, height: 250 })));
  const view = new EditorView(document.body, { state });
  const dataTransfer = new DataTransfer();
  const setDragImage = vi.spyOn(dataTransfer, "setDragImage");
  // The event has to be cancelable, or `defaultPrevented` would stay false whatever the handler
  // does.
  const send = (type: string) => {
    const event = new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true });
    view.dom.dispatchEvent(event);
    return [view.dom.classList.contains("pm-image-dragging"), event.defaultPrevented];
  };

  expect(send("dragstart")).toEqual([false, false]);
  expect(setDragImage).not.toHaveBeenCalled();

  // The paragraph opens at 0 and "one" takes 1 to 4, so the image starts at 4.
  view.dispatch(state.tr.setSelection(NodeSelection.create(state.doc, 4)));
  expect(send("dragstart")).toEqual([true, false]);
  const ghost = setDragImage.mock.calls[0]?.[0] as HTMLElement;
  // The width of 0 falls back to 100, while the height of 250 is kept.
  expect([ghost.style.width, ghost.style.height]).toEqual(["100px", "250px"]);
  expect(send("dragover")).toEqual([true, true]);
  expect(send("dragend")).toEqual([false, false]);
  view.destroy();
});
