import "./BusyOverlay.css";
import { memo, useRef } from "react";
import { createPortal } from "react-dom";
import { Button } from "../ui/Button";
import { useDismiss } from "../ui/useDismiss";
import { useModal } from "../ui/useModal";

interface BusyOverlayProps {
  message: string;
  subtext?: string;
  /** Where the work goes on without the author: asked by a press anywhere and by Escape. */
  onLeave?: () => void;
}

/** Covers the whole window and takes all keys and presses for as long as it is rendered. */
export const BusyOverlay = memo(function BusyOverlay(props: BusyOverlayProps) {
  const { message, subtext, onLeave } = props;
  const layer = useRef<HTMLDivElement>(null);
  const card = useRef<HTMLDivElement>(null);
  useModal(layer, card);
  useDismiss({
    isOpen: onLeave !== undefined,
    onClose: () => onLeave?.(),
    inside: [card],
    closesOnPress: false,
  });
  return createPortal(
    // biome-ignore lint/a11y/useKeyWithClickEvents: the button inside and Escape do the same.
    <div
      ref={layer}
      className="busy-overlay"
      role="alert"
      aria-busy="true"
      aria-live="polite"
      onClick={onLeave}
    >
      <div ref={card} tabIndex={-1}>
        <Hourglass />
        <p>{message}</p>
        {subtext && <small>{subtext}</small>}
        {onLeave && <Button>Keep writing</Button>}
      </div>
    </div>,
    document.body,
  );
});

const Hourglass = () => (
  <svg width="44" height="56" viewBox="0 0 32 40" aria-hidden="true">
    <path d="M5 2.5h22M5 37.5h22" />
    <path d="M7.5 2.5v5c0 6 6.5 8 6.5 12.5s-6.5 6.5-6.5 12.5v5" />
    <path d="M24.5 2.5v5c0 6-6.5 8-6.5 12.5s6.5 6.5 6.5 12.5v5" />
    <path className="busy-overlay__upper" d="M9.5 9h13c-.5 4-5 6-6.5 10-1.5-4-6-6-6.5-10z" />
    <path className="busy-overlay__lower" d="M9.5 35.5c0-5 5-6 6.5-9 1.5 3 6.5 4 6.5 9z" />
    <path className="busy-overlay__stream" d="M16 19.5v14" />
  </svg>
);
