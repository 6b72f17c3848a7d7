import type { ReactNode } from "react";
import { Button } from "../../../../ui/Button";
import type { TrackedChangeEntry } from "../extractTrackedChanges";
import { CardHeader } from "./CardHeader";
import { type CardPlace, SideCard } from "./SideCard";

const MAX_TEXT_LENGTH = 50;

type SettleChange = ((from: number, to: number) => void) | undefined;

interface TrackedChangeCardProps extends CardPlace {
  change: TrackedChangeEntry;
  isExpanded: boolean;
  onToggle: () => void;
  onAccept: SettleChange;
  onReject: SettleChange;
  /** The replies, and the field for another one. */
  children: ReactNode;
}

export function TrackedChangeCard(props: TrackedChangeCardProps) {
  const { change, isExpanded, onAccept, onReject, children, ...card } = props;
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
            <Button variant="ghost" size="small" onClick={() => onReject(from, to)}>
              Reject
            </Button>
          )}
          {onAccept && (
            <Button size="small" onClick={() => onAccept(from, to)}>
              Accept
            </Button>
          )}
        </div>
      )}
      {children}
    </SideCard>
  );
}
