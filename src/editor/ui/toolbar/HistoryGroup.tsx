import { memo } from "react";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { ToolbarButton } from "../../../ui/toolbar/ToolbarButton";
import { ToolbarGroup } from "../../../ui/toolbar/ToolbarGroup";

interface HistoryGroupProps {
  canUndo: boolean;
  canRedo: boolean;
  onUndo: () => void;
  onRedo: () => void;
}

export const HistoryGroup = memo(function HistoryGroup(props: HistoryGroupProps) {
  const { canUndo, canRedo, onUndo, onRedo } = props;
  return (
    <ToolbarGroup label="History">
      <ToolbarButton title="Undo (Ctrl+Z)" ariaLabel="Undo" disabled={!canUndo} onClick={onUndo}>
        <MaterialSymbol name="undo" />
      </ToolbarButton>
      <ToolbarButton title="Redo (Ctrl+Y)" ariaLabel="Redo" disabled={!canRedo} onClick={onRedo}>
        <MaterialSymbol name="redo" />
      </ToolbarButton>
    </ToolbarGroup>
  );
});
