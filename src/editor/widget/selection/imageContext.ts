/*
 * Reads from the editing state which picture is selected, with the attributes that its controls
 * need.
 */
import { type EditorState, NodeSelection } from "prosemirror-state";
import { type ImageAttrs, imageAttrs } from "../../schema/base/nodeAttrs";

/** The selected picture. */
export interface ImageContext
  extends Pick<
    ImageAttrs,
    | "wrapType"
    | "displayMode"
    | "cssFloat"
    | "transform"
    | "alt"
    | "borderWidth"
    | "borderColor"
    | "borderStyle"
  > {
  /**
   * The position directly before the picture, good only for the document it was read from.
   */
  pos: number;
}

/** Null unless a picture is selected as a whole. */
export function getImageContext({ selection }: EditorState): ImageContext | null {
  // A text selection that merely has a picture in it gives null too.
  if (!(selection instanceof NodeSelection) || selection.node.type.name !== "image") return null;
  const image = imageAttrs(selection.node);
  // A new object at each call, so compare its fields and not its identity.
  return {
    pos: selection.from,
    wrapType: image.wrapType,
    displayMode: image.displayMode,
    cssFloat: image.cssFloat,
    transform: image.transform,
    alt: image.alt,
    borderWidth: image.borderWidth,
    borderColor: image.borderColor,
    borderStyle: image.borderStyle,
  };
}
