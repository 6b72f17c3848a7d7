import { useLayoutEffect, useState } from "react";
import type { CaretPosition } from "../geometry/coordinates";
import type { CaretShape } from "../pipeline/PagedEditorProps";

const DEFAULT_CARET_COLOR = "#000";
/** Pixels. */
const DEFAULT_CARET_WIDTH = 2;
const DEFAULT_BLINK_INTERVAL = 530;
/** As a share of the caret's height. */
const CARET_BOX_WIDTH_RATIO = 0.6;

interface CaretProps {
  position: CaretPosition;
  isFocused: boolean;
  shape?: CaretShape;
}

export function Caret({ position: { x, y, height }, isFocused, shape }: CaretProps) {
  const isVisible = useBlinking(isFocused, x, y);
  return (
    <div
      className="selection-overlay__caret"
      data-testid="caret"
      style={{
        marginLeft: x,
        marginTop: y,
        width: shape === "box" ? height * CARET_BOX_WIDTH_RATIO : DEFAULT_CARET_WIDTH,
        height,
        background: DEFAULT_CARET_COLOR,
        // It stays there while it cannot be seen: the lines above and below are found from it.
        opacity: isVisible ? 1 : 0,
      }}
    />
  );
}

/** A caret that has moved shows at once, and begins to blink anew. */
function useBlinking(isFocused: boolean, x: number, y: number): boolean {
  const [isOn, setIsOn] = useState(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the place is what starts it anew.
  useLayoutEffect(() => {
    setIsOn(true);
    if (!isFocused) return;
    const timer = setInterval(() => setIsOn((wasOn) => !wasOn), DEFAULT_BLINK_INTERVAL);
    return () => clearInterval(timer);
  }, [isFocused, x, y]);
  return isFocused && isOn;
}
