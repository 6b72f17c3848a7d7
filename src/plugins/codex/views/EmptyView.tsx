/*
 * Draws a bold title above whatever content it is given, on a ruled-paper background.
 */
import type { ReactNode } from "react";
import { RuledPaper } from "../../../ui/RuledPaper";

export const EmptyView = ({ title, children }: { title: string; children: ReactNode }) => (
  <RuledPaper className="codex-empty">
    <b>{title}</b>
    {children}
  </RuledPaper>
);
