/*
 * Draws the card of one tracked change: who made it, a shortened quote of the text, and the
 * children that the caller passes in. An expanded card also offers to accept or reject, each only
 * if its handler is given. The decision goes out as the range and type of the change, not as its
 * id.
 */
import type { ReactNode } from "react";
import { Button } from "../../../../ui/Button";
import type { TrackedChangeEntry } from "../extractTrackedChanges";
import { CardHeader } from "./CardHeader";
import { type CardPlace, SideCard } from "./SideCard";

/**
 * Counted in UTF-16 units, before the dots. A text of 50 is shown whole; one of 51 is cut to 50
 * and gets three dots.
 */
const MAX_TEXT_LENGTH = 50;

/** One person's addition can be another's cut: then the places are the same, and only the type differs. */
export type SettleChange = (from: number, to: number, type: TrackedChangeEntry["type"]) => void;

interface TrackedChangeCardProps extends CardPlace {
  change: TrackedChangeEntry;
  isExpanded: boolean;
  onToggle: () => void;
  onAccept: SettleChange | undefined;
  onReject: SettleChange | undefined;
  /** The replies, and the field for another one. */
  children: ReactNode;
}

export function TrackedChangeCard(props: TrackedChangeCardProps) {
  const { change, isExpanded, onAccept, onReject, children, ...card } = props;
  // The handlers below get from, to and type as they are in this render, so they match the change
  // that the card is showing.
  const { type, text, author, date, from, to } = change;
  const shown = text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}...` : text;
  return (
    <SideCard
      {...card}
      isExpanded={isExpanded}
      className="docx-tracked-change-card"
      label={`Change by ${author || "Unknown"}`}
    >
      <CardHeader author={author} nameless="Unknown" date={date} />
      <p className={`docx-change-text docx-change-text--${type}`}>
        {type === "insertion" ? "Added" : "Deleted"} "{shown}"
      </p>
      {isExpanded && (
        <div className="docx-card-actions">
          {onReject && (
            <Button variant="ghost" size="small" onClick={() => onReject(from, to, type)}>
              Reject
            </Button>
          )}
          {onAccept && (
            <Button size="small" onClick={() => onAccept(from, to, type)}>
              Accept
            </Button>
          )}
        </div>
      )}
      {children}
    </SideCard>
  );
}
