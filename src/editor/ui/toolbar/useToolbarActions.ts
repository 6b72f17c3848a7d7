import { useLayoutEffect, useRef, useState } from "react";
import type { ColorValue } from "../../../model/formatting";
import type { FormatAction } from "../commands/formatCommands";
import type { TableAction } from "../commands/tableCommands";
import type { Alignment } from "../options/paragraphs";
import type { TransformValue, WrapValue } from "./image/imageOptions";
import type { ToolbarProps } from "./ToolbarProps";

export type ToolbarActions = ReturnType<typeof createActions>;

/**
 * What the controls call. These functions stay the same for as long as the toolbar is there, so that
 * a control whose value did not change is not drawn again when the selection does.
 */
export function useToolbarActions(props: ToolbarProps): ToolbarActions {
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });
  const [actions] = useState(() => createActions(() => latest.current));
  return actions;
}

function createActions(getProps: () => ToolbarProps) {
  const refocus = () => {
    const before = document.activeElement;
    const giveBack = () => {
      const field = document.activeElement?.closest("input, textarea, select");
      // The author may be typing a size, or in something that has opened since.
      const isTyping = field && (field !== before || field.closest("[role='toolbar']"));
      if (!isTyping) getProps().onRefocusEditor?.();
    };
    // The next key may come before the next frame, and a press may take the focus until then.
    giveBack();
    requestAnimationFrame(giveBack);
  };
  /** A toolbar that is switched off reports nothing. */
  const whileEnabled =
    <Args extends unknown[]>(act: (props: ToolbarProps, ...args: Args) => void) =>
    (...args: Args) => {
      const props = getProps();
      if (!props.disabled) act(props, ...args);
    };
  const format = whileEnabled((props, action: FormatAction) => props.onFormat?.(action));
  const pick = (action: FormatAction) => {
    format(action);
    refocus();
  };

  return {
    refocus,
    format,
    undo: whileEnabled((props) => props.canUndo && props.onUndo?.()),
    redo: whileEnabled((props) => props.canRedo && props.onRedo?.()),
    print: whileEnabled((props) => props.onPrint?.()),
    setZoom: whileEnabled((props, zoom: number) => props.onZoomChange?.(zoom)),

    insertImage: whileEnabled((props) => props.onInsertImage?.()),
    insertTable: whileEnabled((props, rows: number, columns: number) => {
      props.onInsertTable?.(rows, columns);
      refocus();
    }),
    insertPageBreak: whileEnabled((props) => props.onInsertPageBreak?.()),
    insertTOC: whileEnabled((props) => props.onInsertTOC?.()),

    setFontFamily: (value: string) => pick({ type: "fontFamily", value }),
    setFontSize: (value: number) => pick({ type: "fontSize", value }),
    stepFontSize: (value: (points: number) => number) => pick({ type: "fontSizeStep", value }),
    setTextColor: (value: ColorValue) => pick({ type: "textColor", value }),
    setHighlight: (value: string) => pick({ type: "highlightColor", value }),
    setLineSpacing: (value: number) => pick({ type: "lineSpacing", value }),
    applyStyle: (value: string) => pick({ type: "applyStyle", value }),
    setAlignment: (value: Alignment) => format({ type: "alignment", value }),
    bulletList: () => format("bulletList"),
    numberedList: () => format("numberedList"),
    indent: () => format("indent"),
    outdent: () => format("outdent"),

    setImageWrap: whileEnabled((props, value: WrapValue) => props.onImageWrapType?.(value)),
    transformImage: whileEnabled((props, value: TransformValue) => props.onImageTransform?.(value)),
    openImageProperties: whileEnabled((props) => props.onOpenImageProperties?.()),
    changeTable: whileEnabled((props, action: TableAction) => {
      props.onTableAction?.(action);
      refocus();
    }),
  };
}
