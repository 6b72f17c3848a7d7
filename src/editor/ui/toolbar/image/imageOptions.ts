/*
 * Holds the choices of the two picture menus and works out which wrapping a picture has now. The
 * value types are derived from the lists, so a new entry widens them by itself.
 */
import type { ImageAttrs } from "../../../schema/base/nodeAttrs";

/**
 * Without "as const" the values would widen to string, and WrapValue with them.
 */
export const WRAP_OPTIONS = [
  { value: "inline", label: "Inline with text", iconName: "format_image_left" },
  { value: "wrapRight", label: "Float left (wrap right)", iconName: "format_image_right" },
  { value: "wrapLeft", label: "Float right (wrap left)", iconName: "format_image_left" },
  { value: "topAndBottom", label: "Top and bottom", iconName: "horizontal_rule" },
  { value: "behind", label: "Behind text", iconName: "flip_to_back" },
  { value: "inFront", label: "In front of text", iconName: "flip_to_front" },
] as const;

export const TRANSFORM_OPTIONS = [
  { value: "rotateCW", label: "Rotate clockwise", iconName: "rotate_right" },
  { value: "rotateCCW", label: "Rotate counter-clockwise", iconName: "rotate_left" },
  { value: "flipH", label: "Flip horizontal", iconName: "swap_horiz" },
  { value: "flipV", label: "Flip vertical", iconName: "swap_vert" },
] as const;

export type WrapValue = (typeof WRAP_OPTIONS)[number]["value"];
export type TransformValue = (typeof TRANSFORM_OPTIONS)[number]["value"];

export type ImageWrapping = Pick<ImageAttrs, "wrapType" | "displayMode" | "cssFloat">;

/** As the picker calls it; something else for a wrapping that the picker doesn't offer. */
export function getActiveWrapValue({ wrapType, displayMode, cssFloat }: ImageWrapping): string {
  // A float is named by the side where the text runs: a picture at the left has it on the right.
  // This comes before wrapType, which is not looked at for such a float.
  if (displayMode === "float" && cssFloat === "left") return "wrapRight";
  if (displayMode === "float" && cssFloat === "right") return "wrapLeft";
  // So "behind" stays "behind", also for a float with neither side.
  return wrapType;
}
