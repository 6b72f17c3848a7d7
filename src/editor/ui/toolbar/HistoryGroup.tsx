/*
 * Shows the undo and redo buttons, each disabled while its flag is false.
 */
import { memo } from "react";
import { ToolbarGroup } from "../../../ui/toolbar/ToolbarGroup";
import { WIDGET_COMMANDS } from "../commands/widgetCommands";
import { CommandButton } from "./CommandButton";

interface HistoryGroupProps {
  canUndo: boolean;
  canRedo: boolean;
  onUndo: () => void;
  onRedo: () => void;
}

/**
 * Because of memo, the group renders again only when a flag or handler changes, so the handlers
 * should keep their identity between renders.
 */
export const HistoryGroup = memo(function HistoryGroup(props: HistoryGroupProps) {
  const { canUndo, canRedo, onUndo, onRedo } = props;
  return (
    <ToolbarGroup label="History">
      <CommandButton command={WIDGET_COMMANDS.undo} disabled={!canUndo} onClick={onUndo} />
      <CommandButton command={WIDGET_COMMANDS.redo} disabled={!canRedo} onClick={onRedo} />
    </ToolbarGroup>
  );
});
