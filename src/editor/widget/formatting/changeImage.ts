import { type ImageAttrs, imageAttrs } from "../../schema/base/nodeAttrs";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import type { TransformValue, WrapValue } from "../../ui/toolbar/image/imageOptions";
import type { OpenDocument } from "../OpenDocument";
import { getImageContext } from "../selection/imageContext";
import { runCommand } from "./runCommand";

/** Gives the selected picture other attributes. It stays selected. */
export function changeImage(
  open: OpenDocument,
  change: (image: ImageAttrs) => Partial<ImageAttrs>,
): void {
  runCommand(open, (state, dispatch) => {
    const { doc, tr } = state;
    const { pos } = getImageContext(state) ?? {};
    const node = pos !== undefined && doc.nodeAt(pos);
    if (!node) return false;
    setNodeAttrs(tr, pos, change(imageAttrs(node)));
    dispatch?.(tr.scrollIntoView());
    return true;
  });
}

type Wrapping = Pick<ImageAttrs, "wrapType" | "displayMode" | "cssFloat"> & Partial<ImageAttrs>;

const WRAPPINGS: Record<WrapValue, Wrapping> = {
  inline: { wrapType: "inline", displayMode: "inline", cssFloat: null },
  wrapRight: { wrapType: "square", displayMode: "float", cssFloat: "left", wrapText: "right" },
  wrapLeft: { wrapType: "square", displayMode: "float", cssFloat: "right", wrapText: "left" },
  topAndBottom: { wrapType: "topAndBottom", displayMode: "block", cssFloat: null },
  behind: { wrapType: "behind", displayMode: "float", cssFloat: "none" },
  inFront: { wrapType: "inFront", displayMode: "float", cssFloat: "none" },
};

export const wrapImage = (open: OpenDocument, value: WrapValue) =>
  changeImage(open, () => ({ wrapText: null, ...WRAPPINGS[value] }));

export const transformImage = (open: OpenDocument, value: TransformValue) =>
  changeImage(open, ({ transform }) => ({ transform: changeTransform(transform, value) }));

/** A picture's CSS transform after one more turn or flip; null when it stands as it was taken. */
export function changeTransform(transform: string | null, value: TransformValue): string | null {
  const before = transform ?? "";
  const degrees = Number(/rotate\((-?[\d.]+)deg\)/.exec(before)?.[1] ?? 0);
  const turn = { rotateCW: 90, rotateCCW: 270, flipH: 0, flipV: 0 }[value];
  const rotation = turn === 0 ? degrees : (degrees + turn) % 360;
  const isFlippedX = before.includes("scaleX(-1)") !== (value === "flipH");
  const isFlippedY = before.includes("scaleY(-1)") !== (value === "flipV");
  const parts = [
    rotation !== 0 && `rotate(${rotation}deg)`,
    isFlippedX && "scaleX(-1)",
    isFlippedY && "scaleY(-1)",
  ];
  return parts.filter(Boolean).join(" ") || null;
}
