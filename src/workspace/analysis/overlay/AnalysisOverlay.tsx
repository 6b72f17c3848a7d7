import "./AnalysisOverlay.css";
import { type ReactNode, useRef } from "react";
import { createPortal } from "react-dom";
import { useDismiss } from "../../../ui/useDismiss";
import { useModal } from "../../../ui/useModal";

interface AnalysisOverlayProps {
  /** With it, a press anywhere and Escape put the overlay away. */
  onClose?: () => void;
  /** With one button, which has the focus. */
  children: ReactNode;
}

/** Takes the place of the whole screen. */
export function AnalysisOverlay({ onClose, children }: AnalysisOverlayProps) {
  const layer = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLDivElement>(null);
  useModal(layer, panel);
  useDismiss({
    isOpen: true,
    onClose: () => onClose?.(),
    inside: [panel],
    closesOnPress: false,
  });
  return createPortal(
    // biome-ignore lint/a11y: Escape does the same from the keyboard.
    <div
      ref={layer}
      className="analysis-overlay"
      style={{ cursor: onClose && "pointer" }}
      onClick={onClose}
    >
      <div
        ref={panel}
        role="dialog"
        aria-label="Analysis"
        tabIndex={-1}
        // There is nowhere else to go: outside the page the keys would be lost.
        onKeyDown={(event) => event.key === "Tab" && event.preventDefault()}
      >
        {children}
      </div>
    </div>,
    document.body,
  );
}
