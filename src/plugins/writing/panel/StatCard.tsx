/*
 * Draws labelled figures as a description list, in which each card groups its term and value.
 */
import type { ReactNode } from "react";

/** Figures in a row. */
export const StatCards = ({ children }: { children: ReactNode }) => (
  <dl className="writing-figures">{children}</dl>
);

export const StatCard = ({ label, value }: { label: string; value: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>{value}</dd>
  </div>
);
