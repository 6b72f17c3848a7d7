import type { FocusEvent, KeyboardEvent, SyntheticEvent } from "react";
import { isForInputMethod } from "../../schema/input/typeText";
import type { PagedView } from "../pipeline/PagedView";
import { findTextEdge, moveToTextEdge, type TextEdge } from "./moveToTextEdge";

/** Marks what the host draws beside the pages: it keeps its keys and its focus. */
export const SIDEBAR_CLASS_NAME = "paged-editor__sidebar";

/** Wherever in the editor the author clicks or types, the off-screen view gets the keyboard. */
export function takeFocus(paged: PagedView, event: SyntheticEvent): void {
  if (!paged.props.readOnly && isForText(event)) paged.focusEditing();
}

export function handleContainerBlur(paged: PagedView, event: FocusEvent): void {
  const { relatedTarget, currentTarget } = event;
  const isStaying =
    relatedTarget instanceof Element &&
    currentTarget.contains(relatedTarget) &&
    !relatedTarget.closest(`.${SIDEBAR_CLASS_NAME}`);
  if (!isStaying) paged.updateOverlays({ isFocused: false });
}

/** Sees the keys after the off-screen view, and those that do not reach it. */
export function handleKeyDown(paged: PagedView, event: KeyboardEvent<HTMLElement>): void {
  if (paged.props.readOnly || event.defaultPrevented || !isForText(event)) return;
  if (isForInputMethod(event.nativeEvent)) return;
  paged.focusEditing();
  const edge = findTextEdge(event);
  if (!edge) return;
  event.preventDefault();
  goToTextEdge(paged, edge, event);
}

function goToTextEdge(
  { editing, props }: PagedView,
  edge: TextEdge,
  event: KeyboardEvent<HTMLElement>,
): void {
  const scroller = props.editorScrollContainerRef?.current ?? event.currentTarget;
  scroller.scrollTop = edge === "start" ? 0 : scroller.scrollHeight;
  // Then to the caret: on a short last page it may stand above all that is in view now.
  const editorView = editing?.getView();
  if (editorView) moveToTextEdge(editorView, edge, event);
}

const isForText = ({ target, currentTarget }: SyntheticEvent) =>
  target instanceof Element &&
  // React also brings events of dialogs that stand elsewhere on the page.
  currentTarget.contains(target) &&
  !target.closest(`.${SIDEBAR_CLASS_NAME}`);
