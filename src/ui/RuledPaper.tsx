import "./RuledPaper.css";
import type { ReactNode } from "react";
import { cn } from "./cn";
import { Spinner } from "./Spinner";

interface RuledPaperProps {
  /** While the rows are on their way. They find their lines drawn, so that nothing jumps. */
  isLoading?: boolean;
  className?: string;
  /** The first row: what to do, or what is being waited for. */
  children: ReactNode;
}

/** Stands where a list will be. It fills the height it is given, and its rows are 60 px high. */
export const RuledPaper = ({ isLoading = false, className, children }: RuledPaperProps) => (
  <div className={cn("ui-ruled-paper", className)} role="status" aria-busy={isLoading}>
    <p>
      {isLoading && <Spinner />}
      <span>{children}</span>
    </p>
  </div>
);
