import "./SelectionOverlay.css";
import type { CaretPosition, SelectionRect } from "../geometry/coordinates";
import type { CaretShape } from "../pipeline/PagedEditorProps";
import { Caret } from "./Caret";

const DEFAULT_SELECTION_COLOR = "rgba(66, 133, 244, 0.3)";

interface SelectionOverlayProps {
  selectionRects: readonly SelectionRect[];
  caretPosition: CaretPosition | null;
  isFocused: boolean;
  readOnly?: boolean;
  caretShape?: CaretShape;
}

/** The selected text or the caret, drawn over the pages. A document that is only read has neither. */
export function SelectionOverlay({
  selectionRects,
  caretPosition,
  isFocused,
  readOnly = false,
  caretShape,
}: SelectionOverlayProps) {
  if (readOnly) return null;
  return (
    <div className="selection-overlay" data-testid="selection-overlay">
      {selectionRects.map(({ x, y, width, height, pageIndex }, index) => (
        <div
          // biome-ignore lint/suspicious/noArrayIndexKey: the boxes have nothing else, and no state.
          key={index}
          data-page-index={pageIndex}
          style={{ left: x, top: y, width, height, background: DEFAULT_SELECTION_COLOR }}
        />
      ))}
      {selectionRects.length === 0 && caretPosition && (
        <Caret position={caretPosition} isFocused={isFocused} shape={caretShape} />
      )}
    </div>
  );
}
