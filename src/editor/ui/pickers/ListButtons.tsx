import type { CSSProperties } from "react";
import { cn } from "../../../ui/cn";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { ToolbarGroup } from "../../../ui/toolbar/ToolbarGroup";
import type { ListState } from "../options/paragraphs";
import { ListButton } from "./ListButton";

interface ListButtonsProps {
  listState: ListState;
  onBulletList?: () => void;
  onNumberedList?: () => void;
  onIndent?: () => void;
  onOutdent?: () => void;
  disabled?: boolean;
  className?: string;
  style?: CSSProperties;
  showIndentButtons?: boolean;
  /** As they stand in bars. */
  compact?: boolean;
  /** Whether the paragraph is indented on its own. */
  hasIndent?: boolean;
}

export function ListButtons(props: ListButtonsProps) {
  const { listState, disabled = false, className, style, compact = false } = props;
  const { showIndentButtons = true, hasIndent = false } = props;
  const { type, level, isInList } = listState;
  const canOutdent = hasIndent || ((isInList || type !== "none") && level > 0);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms, and lays itself out on its own.
    <div
      role="group"
      aria-label="List formatting"
      className={cn("docx-list-buttons", compact && "docx-list-buttons--compact", className)}
      style={{ display: "flex", ...style }}
    >
      <ToolbarGroup label="List type">
        <ListButton
          title="Bullet List"
          active={type === "bullet"}
          disabled={disabled}
          onClick={props.onBulletList}
        >
          <MaterialSymbol name="format_list_bulleted" />
        </ListButton>
        <ListButton
          title="Numbered List"
          active={type === "numbered"}
          disabled={disabled}
          onClick={props.onNumberedList}
        >
          <MaterialSymbol name="format_list_numbered" />
        </ListButton>
      </ToolbarGroup>
      {showIndentButtons && (
        <ToolbarGroup label="List indentation">
          <ListButton
            title="Decrease Indent"
            disabled={disabled || !canOutdent}
            onClick={props.onOutdent}
          >
            <MaterialSymbol name="format_indent_decrease" />
          </ListButton>
          <ListButton title="Increase Indent" disabled={disabled} onClick={props.onIndent}>
            <MaterialSymbol name="format_indent_increase" />
          </ListButton>
        </ToolbarGroup>
      )}
    </div>
  );
}
