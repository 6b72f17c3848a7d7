import "./AnalysisOverlay.css";
import { type ReactNode, useRef } from "react";
import { createPortal } from "react-dom";
import { useModal } from "../../../ui/useModal";

interface AnalysisOverlayProps {
  /** With it, a press anywhere and the usual keys put the overlay away. */
  onClose?: () => void;
  children: ReactNode;
}

const CLOSING_KEYS = ["Escape", "Enter", " "];

/** Takes the place of the whole screen. */
export function AnalysisOverlay({ onClose, children }: AnalysisOverlayProps) {
  const layer = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLDivElement>(null);
  useModal(layer, panel);
  return createPortal(
    // biome-ignore lint/a11y: the panel inside takes the keys.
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
        onKeyDown={(event) => {
          if (!onClose || !CLOSING_KEYS.includes(event.key)) return;
          event.preventDefault();
          onClose();
        }}
      >
        {children}
      </div>
    </div>,
    document.body,
  );
}
