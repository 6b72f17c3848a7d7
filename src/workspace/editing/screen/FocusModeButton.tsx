/*
 * Draws the button that enters and leaves focus mode, at an offset from the right that follows the
 * width of the panel there.
 */
import { Maximize, Minimize } from "lucide-react";
import { Button } from "../../../ui/Button";
import { cn } from "../../../ui/cn";
import { keepFocus } from "../../../ui/keepFocus";
import { describeShortcut } from "../../../ui/shortcuts";
import { Tooltip } from "../../../ui/Tooltip";
import { EDITING_KEYS } from "../editingKeys";
import { useRightPanelWidth } from "./useRightPanelWidth";

const FROM_EDGE_PX = 32;
const FROM_PANEL_PX = 8;

interface FocusModeButtonProps {
  isFocusMode: boolean;
  onToggle: () => void;
}

/** Stays clear of the panels at the right. */
export function FocusModeButton({ isFocusMode, onToggle }: FocusModeButtonProps) {
  const panelWidth = useRightPanelWidth();
  const keys = describeShortcut(EDITING_KEYS.focusMode);
  // With a panel 300 pixels wide the button sits at 308, and with none at 32. The offset is
  // applied only outside focus mode; within it, the inline style is dropped and the classes alone
  // decide the place.
  const right = panelWidth > 0 ? panelWidth + FROM_PANEL_PX : FROM_EDGE_PX;
  return (
    <Tooltip
      side="top"
      content={isFocusMode ? `Exit Focus Mode (Esc or ${keys})` : `Focus Mode (${keys})`}
    >
      <Button
        variant={isFocusMode ? "filled" : "ghost"}
        size="icon"
        className={cn("focus-mode-button", isFocusMode && "focus-mode-button--on")}
        style={isFocusMode ? undefined : { right }}
        aria-label={isFocusMode ? "Exit Focus Mode" : "Focus Mode"}
        onMouseDown={keepFocus}
        onClick={onToggle}
      >
        {isFocusMode ? <Minimize size={16} /> : <Maximize size={16} />}
      </Button>
    </Tooltip>
  );
}
