import "./Toolbar.css";
import type { ReactNode } from "react";
import { cn } from "../cn";

interface ToolbarGroupProps {
  label: string;
  className?: string;
  children: ReactNode;
}

export const ToolbarGroup = ({ label, className, children }: ToolbarGroupProps) => (
  // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms, and lays itself out on its own.
  <div role="group" aria-label={label} className={cn("ui-tool-group", className)}>
    {children}
  </div>
);

export const ToolbarSeparator = () => (
  <hr aria-orientation="vertical" className="ui-tool-separator" />
);
