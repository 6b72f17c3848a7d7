import type { MouseEvent } from "react";
import { findImageElement } from "../geometry/imageSelection";
import { readPositions } from "../geometry/paintedRuns";
import { chooseCaretLine } from "../pipeline/caretPlace";
import type { PagedView } from "../pipeline/PagedView";
import { selectParagraph, selectWord } from "./clickSelection";
import { dragText } from "./dragText";
import { followMouse } from "./followMouse";
import { getPositionFromMouse } from "./getPositionFromMouse";
import { goToBookmark } from "./goToBookmark";
import { startTableResizing, TABLE_HANDLES } from "./resizeTable";

const HEADER = ".layout-page-header";
const FOOTER = ".layout-page-footer";
const INTERNAL_LINK = 'a[href^="#"]';

/** A press on the painted pages does the first thing that it can mean where it lands. */
export function handlePagesMouseDown(paged: PagedView, event: MouseEvent): void {
  const { editing, pagesContainer, props } = paged;
  const { target } = event;
  if (!editing || !pagesContainer || event.button !== 0 || !(target instanceof HTMLElement)) return;
  if (target.closest(INTERNAL_LINK)) {
    consume(event); // the click that follows goes to the bookmark
    return;
  }
  if (props.readOnly) return;
  const isInBody = !target.closest(`${HEADER}, ${FOOTER}, .hf-inline-editor`);
  if (props.hfEditMode && !isInBody) return; // they have an editor of their own
  if (props.hfEditMode && props.onBodyClick) {
    consume(event);
    props.onBodyClick();
    return;
  }
  if (target.matches(TABLE_HANDLES)) {
    consume(event);
    startTableResizing(paged, pagesContainer, target, event);
    // The edge of a column also lies over merged cells. A click there is for their text.
    const { clientX, clientY } = event;
    followMouse(
      () => {},
      (release) => {
        if (release.clientX === clientX && release.clientY === clientY) placeCaret(paged, release);
      },
    );
    paged.focusEditing();
    return;
  }

  const image = findImageElement(target);
  if (image) {
    consume(event);
    editing.setNodeSelection(readPositions(image).start);
  } else {
    event.preventDefault();
    dragText(paged, pagesContainer, placeCaret(paged, event));
  }
  paged.focusEditing();
}

function consume(event: MouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

/** What a menu at the mouse is for: what is selected, if the mouse is on it, else what is there. */
export function selectUnderMouse(paged: PagedView, target: Element, event: MouseEvent): void {
  const pos = getPositionFromMouse(paged, event.clientX, event.clientY);
  const selected = paged.state?.selection.ranges ?? [];
  const isOnSelected = selected.some(
    ({ $from, $to }) => pos !== null && $from.pos <= pos && pos <= $to.pos && $from.pos < $to.pos,
  );
  const image = findImageElement(target);
  if (image) paged.editing?.setNodeSelection(readPositions(image).start);
  else if (!isOnSelected) placeCaret(paged, event);
}

/** Gives back where. On a page without text the end of the document is meant. */
function placeCaret(
  paged: PagedView,
  { clientX, clientY }: Pick<MouseEvent, "clientX" | "clientY">,
): number {
  const end = paged.state?.doc.content.size ?? 0;
  const pos = getPositionFromMouse(paged, clientX, clientY) ?? end;
  chooseCaretLine(paged, pos, clientY);
  paged.editing?.setSelection(pos);
  return pos;
}

/** A single click has done its work with the press, unless it is on a link. */
export function handlePagesClick(paged: PagedView, event: MouseEvent): void {
  const { onHeaderFooterDoubleClick } = paged.props;
  const { target, detail: clickCount, clientX, clientY } = event;
  if (!(target instanceof Element)) return;
  const link = target.closest(INTERNAL_LINK);
  if (link) {
    consume(event);
    const name = link.getAttribute("href")?.slice(1);
    if (name) goToBookmark(paged, name);
    return;
  }
  const area = target.closest<HTMLElement>(`${HEADER}, ${FOOTER}`);
  if (clickCount === 2 && area && onHeaderFooterDoubleClick) {
    consume(event);
    onHeaderFooterDoubleClick(area.matches(HEADER) ? "header" : "footer", area);
    return;
  }
  const pos = clickCount > 1 ? getPositionFromMouse(paged, clientX, clientY) : null;
  if (pos === null) return;
  if (clickCount === 2) selectWord(paged, pos);
  if (clickCount === 3) selectParagraph(paged, pos);
}
