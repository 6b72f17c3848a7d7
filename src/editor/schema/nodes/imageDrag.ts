/*
 * Marks the editor while a selected image is dragged and gives the browser a dashed box to show at
 * the pointer. The handlers keep no state of their own: they look at the current selection, and
 * the class on the editor element is all that lasts from start to end. They return false, so
 * ProseMirror still does its own part of the drag.
 */
import { type EditorState, NodeSelection, Plugin, PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { createExtension } from "../base/extension";
import { type ImageAttrs, imageAttrs } from "../base/nodeAttrs";

export const imageDragKey = new PluginKey("imageDrag");

/**
 * The browser test spells this class out, so the two change together.
 */
const DRAGGING_CLASS = "pm-image-dragging";

/** Shows that a selected image is dragged; the toolkit moves it. */
export const ImageDragExtension = createExtension({
  name: "imageDrag",
  onSchemaReady: () => ({
    plugins: [
      new Plugin({
        key: imageDragKey,
        props: {
          handleDOMEvents: {
            dragstart: startDrag,
            dragover: allowDrop,
            dragend: endDrag,
            drop: endDrag,
          },
        },
      }),
    ],
  }),
});

function startDrag(view: EditorView, { dataTransfer }: DragEvent): boolean {
  const image = selectedImage(view.state);
  if (!image) return false;
  view.dom.classList.add(DRAGGING_CLASS);
  if (dataTransfer) {
    const ghost = createGhost(image);
    // The browser can only picture an element that is in the document, so the ghost is attached
    // before `setDragImage`, out of sight.
    document.body.append(ghost);
    dataTransfer.setDragImage(ghost, 0, 0);
    // The browser takes its picture of the element when this event ends.
    requestAnimationFrame(() => ghost.remove());
  }
  return false;
}

function allowDrop(view: EditorView, event: DragEvent): boolean {
  if (selectedImage(view.state)) {
    // An element accepts a drop only if the default action of dragover is prevented.
    event.preventDefault();
    if (event.dataTransfer) event.dataTransfer.dropEffect = "move";
  }
  return false;
}

/**
 * A drop is usually followed by dragend; removing the class twice does no harm.
 */
function endDrag(view: EditorView): boolean {
  view.dom.classList.remove(DRAGGING_CLASS);
  return false;
}

/**
 * A text selection that merely spans an image gives null.
 */
function selectedImage({ selection }: EditorState): ImageAttrs | null {
  const isImage = selection instanceof NodeSelection && selection.node.type.name === "image";
  return isImage ? imageAttrs(selection.node) : null;
}

function createGhost({ width, height }: ImageAttrs): HTMLElement {
  const ghost = document.createElement("div");
  Object.assign(ghost.style, {
    position: "fixed",
    left: "-9999px",
    top: "-9999px",
    width: `${width || DEFAULT_SIZE_PX}px`,
    height: `${height || DEFAULT_SIZE_PX}px`,
    border: "2px dashed var(--doc-primary, #2563eb)",
    borderRadius: "4px",
    background: "rgba(37, 99, 235, 0.08)",
    opacity: "0.6",
    pointerEvents: "none",
  });
  return ghost;
}

const DEFAULT_SIZE_PX = 100;
