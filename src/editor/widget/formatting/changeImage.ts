/*
 * Edits the selected picture in three ways: arbitrary attributes, wrapping, and turning or
 * flipping. Every edit goes through `runCommand` as a ProseMirror command that looks up the
 * picture's position, writes the new attributes into one transaction and returns false when no
 * picture is selected. Wrapping looks up a preset for the chosen value and may also move the
 * picture, so it sets the selection itself. Turning computes a new CSS transform string from the
 * old one and hands it to the general attribute change.
 */
import { NodeSelection } from "prosemirror-state";
import { moveInlineNode } from "../../paged/input/moveImage";
import { type ImageAttrs, type ImagePosition, imageAttrs } from "../../schema/base/nodeAttrs";
import { BESIDE_TEXT_PX, BETWEEN_LINES_PX } from "../../schema/nodes/distancesFromText";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import type { TransformValue, WrapValue } from "../../ui/toolbar/image/imageOptions";
import type { OpenDocument } from "../OpenDocument";
import { getImageContext } from "../selection/imageContext";
import { runCommand } from "./runCommand";

/** Gives the selected picture other attributes. It stays selected. */
export function changeImage(
  openDocument: OpenDocument,
  change: (image: ImageAttrs) => Partial<ImageAttrs>,
): void {
  runCommand(openDocument, (state, dispatch) => {
    // `state.tr` starts a new transaction at each access, so it is taken once and all steps go
    // into that one.
    const { doc, tr } = state;
    const { pos } = getImageContext(state) ?? {};
    // Position 0 is falsy but valid, hence the comparison with undefined. `node` is then false
    // without a position and null where nothing stands at it; both end the command.
    const node = pos !== undefined && doc.nodeAt(pos);
    if (!node) return false;
    setNodeAttrs(tr, pos, change(imageAttrs(node)));
    // A command may be called without `dispatch` just to learn whether it would apply. The
    // transaction is then built and dropped.
    dispatch?.(tr.scrollIntoView());
    return true;
  });
}

type Distances = Pick<ImageAttrs, "distTop" | "distRight" | "distBottom" | "distLeft">;

type Wrapping = Pick<ImageAttrs, "wrapType" | "displayMode" | "cssFloat"> &
  Partial<Distances & Pick<ImageAttrs, "wrapText" | "position">>;

/** Above the text of its paragraph, in the middle of the line. */
const ON_TOP: ImagePosition = {
  horizontal: { relativeTo: "column", align: "center" },
  vertical: { relativeTo: "paragraph", posOffset: 0 },
};

/**
 * As a saved picture is read again. The file says the distances, since other programs leave none by
 * themselves. What lies over the text or below it keeps its place.
 */
const WRAPPINGS: Record<WrapValue, Wrapping> = {
  inline: { wrapType: "inline", displayMode: "inline", cssFloat: null, position: null },
  wrapRight: {
    ...{ wrapType: "square", displayMode: "float", cssFloat: "left", wrapText: "right" },
    ...{ distRight: BESIDE_TEXT_PX, position: null },
  },
  wrapLeft: {
    ...{ wrapType: "square", displayMode: "float", cssFloat: "right", wrapText: "left" },
    ...{ distLeft: BESIDE_TEXT_PX, position: null },
  },
  topAndBottom: {
    ...{ wrapType: "topAndBottom", displayMode: "block", cssFloat: null },
    ...{ distTop: BETWEEN_LINES_PX, distBottom: BETWEEN_LINES_PX, position: ON_TOP },
  },
  behind: { wrapType: "behind", displayMode: "block", cssFloat: "none" },
  inFront: { wrapType: "inFront", displayMode: "block", cssFloat: "none" },
};

/**
 * Explicit nulls overwrite the distances of the wrapping before; a key that was left out would not
 * clear anything.
 */
const NOTHING_BESIDE: Distances = {
  distTop: null,
  distRight: null,
  distBottom: null,
  distLeft: null,
};

/**
 * Later spreads win, so the order matters: first everything is cleared, then the preset sets what
 * it needs. "wrapRight" ends with `distRight` set, the other three distances null and `wrapText`
 * "right".
 */
export const attrsOfWrapping = (value: WrapValue): Partial<ImageAttrs> => ({
  wrapText: null,
  ...NOTHING_BESIDE,
  ...WRAPPINGS[value],
});

export const wrapImage = (openDocument: OpenDocument, value: WrapValue) =>
  runCommand(openDocument, (state, dispatch) => {
    const { pos } = getImageContext(state) ?? {};
    if (pos === undefined) return false;
    const { tr } = state;
    setNodeAttrs(tr, pos, attrsOfWrapping(value));
    // With text above and below, the picture goes to the start of its paragraph's content, and its
    // position changes. Changing attributes shifts nothing, so `pos` still holds here.
    const newPos =
      value === "topAndBottom" ? moveInlineNode(tr, pos, tr.doc.resolve(pos).start()) : pos;
    // The selection has to be made from `tr.doc`, since `newPos` counts in the changed document
    // and not in `state.doc`.
    dispatch?.(tr.setSelection(NodeSelection.create(tr.doc, newPos)).scrollIntoView());
    return true;
  });

export const transformImage = (openDocument: OpenDocument, value: TransformValue) =>
  changeImage(openDocument, ({ transform }) => ({ transform: changeTransform(transform, value) }));

/** A picture's CSS transform after one more turn or flip; null when it stands as it was taken. */
export function changeTransform(transform: string | null, value: TransformValue): string | null {
  const before = transform ?? "";
  const degrees = Number(/rotate\((-?[\d.]+)deg\)/.exec(before)?.[1] ?? 0);
  const turn = { rotateCW: 90, rotateCCW: 270, flipH: 0, flipV: 0 }[value];
  // A turn to the left is 270 degrees to the right, which keeps the sum from going below zero: 0
  // becomes 270, and 270 with a right turn gives 360 % 360 = 0. A flip leaves the angle as it was
  // written.
  const rotation = turn === 0 ? degrees : (degrees + turn) % 360;
  // Unequal booleans act as a toggle: flipping a flipped picture removes the flip, and any other
  // action keeps what was there.
  const isFlippedX = before.includes("scaleX(-1)") !== (value === "flipH");
  const isFlippedY = before.includes("scaleY(-1)") !== (value === "flipV");
  const parts = [
    rotation !== 0 && `rotate(${rotation}deg)`,
    isFlippedX && "scaleX(-1)",
    isFlippedY && "scaleY(-1)",
  ];
  // Parts that don't apply are false and drop out. "rotate(270deg) scaleX(-1)" turned right leaves
  // "scaleX(-1)"; when nothing is left, the empty string becomes null.
  return parts.filter(Boolean).join(" ") || null;
}
