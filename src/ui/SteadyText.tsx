import "./SteadyText.css";

interface SteadyTextProps {
  /** The longest that it ever says. */
  longest: string;
  children: string;
}

/** A text that changes while something runs, and keeps its room: what stands beside it stays there. */
export const SteadyText = ({ longest, children }: SteadyTextProps) => (
  <span className="ui-steady-text" data-longest={longest}>
    {children}
  </span>
);
