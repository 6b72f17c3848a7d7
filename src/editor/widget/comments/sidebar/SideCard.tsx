import type { KeyboardEvent, MouseEvent, ReactNode } from "react";
import { cn } from "../../../../ui/cn";

export interface CardPlace {
  /** Names the card in the column. */
  cardId: string;
  /** Pixels from the top of the pages; not there until the card has been measured. */
  top: number | undefined;
}

interface SideCardProps extends CardPlace {
  isExpanded: boolean;
  onToggle: () => void;
  className: string;
  /** The accessible name. */
  label: string;
  commentId?: number;
  children: ReactNode;
}

/** A note beside the page. A click opens and closes it, unless it is for something that is on it. */
export function SideCard(props: SideCardProps) {
  const { cardId, top, isExpanded, onToggle, className, label, commentId, children } = props;
  const toggle = (event: MouseEvent | KeyboardEvent) => {
    if (event.target instanceof Element && !event.target.closest(CONTROLS)) onToggle();
  };
  return (
    <article
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard opens it too.
      tabIndex={0}
      aria-label={label}
      aria-description={isExpanded ? "Enter closes it" : "Enter opens it"}
      className={cn("docx-side-card", isExpanded && "docx-side-card--open", className)}
      data-card-id={cardId}
      data-keeps-place
      data-comment-id={commentId}
      style={placeAt(top)}
      onClick={toggle}
      onKeyDown={(event) => {
        if (event.key === "Enter" || event.key === " ") toggle(event);
      }}
    >
      {children}
    </article>
  );
}

const CONTROLS = "button, input, [role='menu'], .docx-reply-section";

export const placeAt = (top: number | undefined) => (top === undefined ? { opacity: 0 } : { top });
