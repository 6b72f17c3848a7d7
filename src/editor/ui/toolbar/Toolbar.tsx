/*
 * Renders its controls from currentFormatting and keeps no formatting itself: what a control
 * reports goes to a function from useToolbarActions, and the display changes once the parent
 * passes new props. Show flags, handlers and the image or table context together decide which
 * parts appear. Mouse and key events bubble up to the root element, which decides whether they
 * lead back to the text through actions.refocus or move within the toolbar.
 */
import "./Toolbar.css";
import { type KeyboardEvent, type MouseEvent, useRef } from "react";
import { DEFAULT_FONT_SIZE } from "../../../layout/flow/flowBlock";
import { halfPointsToPoints } from "../../../model/units";
import { cn } from "../../../ui/cn";
import { keepFocus } from "../../../ui/keepFocus";
import { moveInToolbar } from "../../../ui/moveFocus";
import { ScrollingBar } from "../../../ui/ScrollingBar";
import { ToolbarGroup, ToolbarSeparator } from "../../../ui/toolbar/ToolbarGroup";
import { FORMAT_COMMANDS, isOn } from "../commands/formatCommands";
import type { SelectionFormatting } from "../commands/selectionFormatting";
import { withoutHash } from "../options/colors";
import { createDefaultListState } from "../options/paragraphs";
import { AdvancedColorPicker } from "../pickers/AdvancedColorPicker";
import { AlignmentButtons } from "../pickers/AlignmentButtons";
import { FontPicker } from "../pickers/FontPicker";
import { FontSizePicker } from "../pickers/FontSizePicker";
import { LineSpacingPicker } from "../pickers/LineSpacingPicker";
import { ListButtons } from "../pickers/ListButtons";
import { StylePicker } from "../pickers/StylePicker";
import { ZoomControl } from "../pickers/ZoomControl";
import { FormatButton } from "./FormatButton";
import { HistoryGroup } from "./HistoryGroup";
import { ImageGroup } from "./image/ImageGroup";
import { FileMenu, InsertMenu } from "./ToolbarMenus";
import type { ToolbarProps } from "./ToolbarProps";
import { TableGroup } from "./table/TableGroup";
import { useToolbarActions } from "./useToolbarActions";
import { useToolbarShortcuts } from "./useToolbarShortcuts";

/** Shows the formatting of the selected text, and reports what the author wants to have changed. */
export function Toolbar(props: ToolbarProps) {
  // Without any formatting the controls fall back to defaults: the size from shownSize, left
  // alignment and a fresh list state.
  const { currentFormatting: formatting = {}, disabled = false, theme, children } = props;
  // The show flags default to true, so a part is hidden only by an explicit false. For printing
  // and for inserting a table the flag is not enough: the matching handler must be there as well.
  const { showFontPicker = true, showFontSizePicker = true, showStylePicker = true } = props;
  const { showTextColorPicker = true, showHighlightColorPicker = true } = props;
  const { showAlignmentButtons = true, showListButtons = true } = props;
  const { showLineSpacingPicker = true, showZoomControl = true, showPrintButton = true } = props;
  // A context alone does not bring up its group. Images also need onImageWrapType; tables need
  // isInTable and onTableAction.
  const { showTableInsert = true, imageContext, tableContext } = props;
  const actions = useToolbarActions(props);
  const root = useRef<HTMLDivElement>(null);
  // Shortcuts get the same format function as the buttons, so both ways of formatting take one
  // path.
  useToolbarShortcuts(root, actions.format, props);

  // The groups "text" and "script" stand in the first bar, "end" in the second one after the image
  // and table groups. The format function is passed on as it is: a new closure for each button
  // would make memo in FormatButton useless.
  const renderButtons = (group: "text" | "script" | "end") =>
    FORMAT_COMMANDS[group].map((command) => (
      <FormatButton
        key={command.action}
        command={command}
        active={isOn(command, formatting)}
        disabled={disabled}
        onFormat={actions.format}
      />
    ));

  return (
    <div
      ref={root}
      role="toolbar"
      aria-label="Formatting toolbar"
      data-testid="toolbar"
      className={cn("docx-toolbar", props.className)}
      style={props.style}
      onMouseDown={keepFocus}
      onMouseUp={(event) => {
        // The release comes before the click, so refocus runs ahead of the button's own click
        // handler. Releases in a field are left out, or nobody could type a font size: the focus
        // would be taken away at once.
        if (isOwn(event) && isButton(event.target)) actions.refocus();
      }}
      onKeyDown={(event) => {
        // React passes events from a portal up through the component tree, so keys pressed in a
        // popup can arrive here as well. They are left to the popup.
        if (!isOwn(event)) return;
        // Keys bubble, so a field's own handler has seen Enter before the focus moves away here.
        // Keys that do not lead back go to moveInToolbar instead.
        if (!leadsBack(event)) return moveInToolbar(event);
        if (event.key === "Tab") event.preventDefault(); // it would lead on from the text
        actions.refocus();
      }}
    >
      <ScrollingBar className="docx-toolbar__row">
        <ToolbarGroup label="Menus" className="docx-toolbar__seldom">
          {showPrintButton && props.onPrint && (
            <FileMenu disabled={disabled} onPrint={actions.print} />
          )}
          <InsertMenu
            disabled={disabled}
            offersImage={Boolean(props.onInsertImage)}
            offersTable={showTableInsert && Boolean(props.onInsertTable)}
            canInsertPageBreak={Boolean(props.onInsertPageBreak)}
            canInsertTOC={Boolean(props.onInsertTOC)}
            actions={actions}
          />
        </ToolbarGroup>
        <HistoryGroup
          canUndo={!disabled && Boolean(props.canUndo)}
          canRedo={!disabled && Boolean(props.canRedo)}
          onUndo={actions.undo}
          onRedo={actions.redo}
        />
        {showZoomControl && (
          <ToolbarGroup label="Zoom" className="docx-toolbar__seldom">
            <ZoomControl
              compact
              value={props.zoom}
              onChange={actions.setZoom}
              disabled={disabled}
            />
          </ToolbarGroup>
        )}
        {showStylePicker && (
          <ToolbarGroup label="Styles">
            <StylePicker
              value={formatting.styleId}
              styles={props.documentStyles}
              width={150}
              disabled={disabled}
              onChange={actions.applyStyle}
            />
          </ToolbarGroup>
        )}
        {(showFontPicker || showFontSizePicker) && (
          <ToolbarGroup label="Font">
            {showFontPicker && (
              <FontPicker
                value={formatting.fontFamily}
                width={70}
                className="docx-toolbar__font"
                disabled={disabled}
                onChange={actions.setFontFamily}
              />
            )}
            {showFontSizePicker && (
              <FontSizePicker
                value={shownSize(formatting)}
                placeholder=""
                disabled={disabled}
                onChange={actions.setFontSize}
                onStep={actions.stepFontSize}
              />
            )}
          </ToolbarGroup>
        )}
        <ToolbarGroup label="Text formatting">
          {renderButtons("text")}
          {showTextColorPicker && (
            <AdvancedColorPicker
              mode="text"
              value={formatting.color && withoutHash(formatting.color)}
              theme={theme}
              disabled={disabled}
              onChange={actions.setTextColor}
            />
          )}
          {showHighlightColorPicker && (
            <AdvancedColorPicker
              mode="highlight"
              value={formatting.highlight}
              theme={theme}
              disabled={disabled}
              onChange={actions.setHighlight}
            />
          )}
        </ToolbarGroup>
        <ToolbarGroup label="Script">{renderButtons("script")}</ToolbarGroup>
        {showAlignmentButtons && (
          <AlignmentButtons
            value={formatting.alignment || "left"}
            disabled={disabled}
            onChange={actions.setAlignment}
          />
        )}
        {(showListButtons || showLineSpacingPicker) && (
          <ToolbarGroup label="List formatting">
            {showListButtons && (
              <ListButtons
                compact
                listState={formatting.listState ?? createDefaultListState()}
                hasIndent={(formatting.indentLeft ?? 0) > 0}
                disabled={disabled}
                onBulletList={actions.bulletList}
                onNumberedList={actions.numberedList}
                onIndent={actions.indent}
                onOutdent={actions.outdent}
              />
            )}
            {showLineSpacingPicker && (
              <LineSpacingPicker
                value={formatting.lineSpacing}
                disabled={disabled}
                onChange={actions.setLineSpacing}
              />
            )}
          </ToolbarGroup>
        )}
      </ScrollingBar>
      {/* What belongs to the picture or table where the author is stays in reach. */}
      <ScrollingBar className="docx-toolbar__place">
        <ToolbarSeparator />
        {imageContext && props.onImageWrapType && (
          <ImageGroup
            imageContext={imageContext}
            disabled={disabled}
            onWrapType={actions.setImageWrap}
            onTransform={props.onImageTransform && actions.transformImage}
            onOpenProperties={props.onOpenImageProperties && actions.openImageProperties}
          />
        )}
        {tableContext?.isInTable && props.onTableAction && (
          <TableGroup
            tableContext={tableContext}
            theme={theme}
            disabled={disabled}
            onAction={actions.changeTable}
          />
        )}
        {renderButtons("end")}
      </ScrollingBar>
      <div className="docx-toolbar__end">{children}</div>
    </div>
  );
}

/** In points; none where there are several. */
function shownSize({ fontSize }: SelectionFormatting): number | undefined {
  // Undefined and null differ: undefined means that no size was given and shows the default, while
  // null stands for several sizes. The default is returned unconverted, so the constant must
  // already be in points.
  if (fontSize === undefined) return DEFAULT_FONT_SIZE;
  // Sizes arrive in half-points: 22 is shown as 11. Null has to be sorted out before the
  // conversion.
  return fontSize === null ? undefined : halfPointsToPoints(fontSize);
}

/** Events also come from popups, which lie elsewhere on the page. */
const isOwn = ({ target, currentTarget }: MouseEvent | KeyboardEvent) =>
  target instanceof Node && currentTarget.contains(target);

/**
 * The press often lands on an icon within the button, so the ancestors are searched too.
 */
const isButton = (target: EventTarget) =>
  target instanceof Element && target.closest("button") !== null;

/**
 * Text areas and selection lists count as well, so Enter leads back from these too.
 */
const isField = (target: EventTarget) =>
  target instanceof Element && target.closest("input, textarea, select") !== null;

/** Tab and Escape leave the toolbar for the text, and so does Enter in a field. */
function leadsBack({ key, shiftKey, target }: KeyboardEvent): boolean {
  // Shift+Tab does not lead back; it goes on to moveInToolbar like other keys.
  if (key === "Tab") return !shiftKey;
  // Enter on a button must not count here, since there it is the way to press the button by
  // keyboard.
  return key === "Escape" || (key === "Enter" && isField(target));
}
