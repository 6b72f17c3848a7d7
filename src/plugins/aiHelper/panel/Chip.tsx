import type { ReactNode } from "react";
import { Button } from "../../../ui/Button";

interface ChipProps {
  active: boolean;
  onClick: () => void;
  children: ReactNode;
}

/** One of several small choices that lie side by side. */
export const Chip = ({ active, onClick, children }: ChipProps) => (
  <Button size="small" className="ai-chip" aria-pressed={active} onClick={onClick}>
    {children}
  </Button>
);
