/*
 * Draws the bullet and numbered list buttons and, if wanted, the pair that changes the
 * indentation. It keeps no state: `listState` decides which button is lit and whether outdenting
 * is possible, and clicks go straight to the callbacks. Names and icons come from the shared
 * format commands.
 */
import type { CSSProperties } from "react";
import { cn } from "../../../ui/cn";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { ToolbarGroup } from "../../../ui/toolbar/ToolbarGroup";
import { FORMAT_COMMANDS, type FormatCommand } from "../commands/formatCommands";
import type { ListState } from "../options/paragraphs";
import { ListButton } from "./ListButton";

/**
 * Taken by position, here and in the next line, so the order within `FORMAT_COMMANDS` decides
 * which face each button gets.
 */
const [bulletList, numberedList] = FORMAT_COMMANDS.list;
const [outdent, indent] = FORMAT_COMMANDS.indent;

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
  // There must be something to take back: an indent of the paragraph's own, or a list level above
  // 0. An item at level 0 without its own indent leaves the button disabled; at level 1 it is
  // enabled.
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
          {...faceOf(bulletList)}
          active={type === "bullet"}
          disabled={disabled}
          onClick={props.onBulletList}
        />
        <ListButton
          {...faceOf(numberedList)}
          active={type === "numbered"}
          disabled={disabled}
          onClick={props.onNumberedList}
        />
      </ToolbarGroup>
      {showIndentButtons && (
        <ToolbarGroup label="List indentation">
          <ListButton
            {...faceOf(outdent)}
            disabled={disabled || !canOutdent}
            onClick={props.onOutdent}
          />
          <ListButton {...faceOf(indent)} disabled={disabled} onClick={props.onIndent} />
        </ToolbarGroup>
      )}
    </div>
  );
}

/**
 * Gives the props that are spread into a `ListButton`: the command's name as title and its icon as
 * the child.
 */
const faceOf = ({ name, icon }: FormatCommand) => ({
  title: name,
  children: <MaterialSymbol name={icon} />,
});
