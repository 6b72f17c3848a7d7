import "./Toolbar.css";
import type { ReactNode } from "react";
import { Button } from "../Button";
import { cn } from "../cn";
import { Tooltip } from "../Tooltip";

interface ToolbarButtonProps {
  /** Pressed in, for something that is on. Only what can be switched on has it. */
  active?: boolean;
  /** Whether the panel is open that it opens. */
  expanded?: boolean;
  disabled?: boolean;
  /** The tooltip, and the name where there is no `ariaLabel`. */
  title?: string;
  ariaLabel?: string;
  onClick?: () => void;
  className?: string;
  /** As a rule one icon, 20 px. */
  children?: ReactNode;
}

/** Acts or toggles, and leaves the caret and the selection in the text. */
export function ToolbarButton(props: ToolbarButtonProps) {
  const { active, expanded, disabled = false, title, ariaLabel } = props;
  const { onClick, className, children } = props;
  return (
    <Tooltip content={title}>
      <Button
        variant="ghost"
        size="icon-sm"
        className={cn("ui-tool", className)}
        aria-label={ariaLabel || title}
        aria-pressed={active}
        aria-expanded={expanded}
        data-testid={toolbarTestId(ariaLabel, title)}
        disabled={disabled}
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => onClick?.()}
      >
        {children}
      </Button>
    </Tooltip>
  );
}

/** "Bold (Ctrl+B)" is found as "toolbar-bold". */
function toolbarTestId(ariaLabel: string | undefined, title = ""): string | undefined {
  const name = ariaLabel || title.replace(/\([^)]*\)/g, "").trim();
  return name ? `toolbar-${name.toLowerCase().replace(/\s+/g, "-")}` : undefined;
}
