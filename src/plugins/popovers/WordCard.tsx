/*
 * Renders its children in a dialog under `document.body` and keeps it beside a range of the text.
 * `useWordBox` tells where the word is in the window, `placeCard` makes a position from that and
 * the card's measured size, and a layout effect writes it straight to the element's style before
 * the browser paints. While the word has no known place, nothing is rendered.
 */
import "./WordCard.css";
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import { cn } from "../../ui/cn";
import { keepFocus } from "../../ui/keepFocus";
import { useDismiss } from "../../ui/useDismiss";
import type { TextRange } from "../overlays/text/textChange";
import { placeCard } from "./placeCard";
import { useWordBox } from "./useWordBox";

interface WordCardProps {
  /** The accessible name. */
  label: string;
  range: TextRange;
  context: RenderedDomContext;
  onClose: () => void;
  className: string;
  children: ReactNode;
}

/** Floats beside a word of the manuscript until the author presses elsewhere or on Escape. */
export function WordCard(props: WordCardProps) {
  const { label, range, context, onClose, className, children } = props;
  const card = useRef<HTMLDivElement>(null);
  const word = useWordBox(context, range);
  useDismiss({ isOpen: true, onClose, inside: [card] });
  // After every drawing, since the card is as high as what it shows.
  useLayoutEffect(() => {
    if (!word || !card.current) return;
    const { style } = card.current;
    // The former limit has to go before measuring, or a card once shortened would report the
    // shortened height and never grow again.
    style.maxHeight = "";
    const { offsetWidth: width, offsetHeight: height } = card.current;
    const { top, left, maxHeight } = placeCard(word, { width, height });
    style.top = `${top}px`;
    style.left = `${left}px`;
    if (height > maxHeight) style.maxHeight = `${maxHeight}px`;
  });
  if (!word) return null;
  return createPortal(
    <div
      ref={card}
      role="dialog"
      aria-label={label}
      className={cn("word-card", className)}
      onMouseDown={keepFocus}
    >
      {children}
    </div>,
    document.body,
  );
}
