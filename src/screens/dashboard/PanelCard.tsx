/*
 * A titled section that a click on its header folds and unfolds. Folded children are hidden but
 * stay mounted, so they keep their state and can go on loading and reporting a count for the
 * badge.
 */
import "./PanelCard.css";
import { type ReactNode, useState } from "react";

interface PanelCardProps {
  title: string;
  badge?: string | number;
  defaultOpen?: boolean;
  children: ReactNode;
}

export function PanelCard({ title, badge = "", defaultOpen = true, children }: PanelCardProps) {
  const [isOpen, setIsOpen] = useState(defaultOpen);
  return (
    <section className="panel-card">
      <button type="button" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <b>{title}</b>
        {badge !== "" && <span>{badge}</span>}
        <span aria-hidden="true">{isOpen ? "▾" : "▸"}</span>
      </button>
      <div hidden={!isOpen}>{children}</div>
    </section>
  );
}
