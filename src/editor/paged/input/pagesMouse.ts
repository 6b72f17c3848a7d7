import { CellSelection } from "prosemirror-tables";
import type { DragEvent, MouseEvent } from "react";
import { COMMAND_KEY, isRightClick } from "../../../ui/shortcuts";
import { findImageElement } from "../geometry/imageSelection";
import { readPositions } from "../geometry/paintedRuns";
import { chooseCaretLine } from "../pipeline/caretPlace";
import type { PagedView } from "../pipeline/PagedView";
import { pasteInto } from "../text/pasteInto";
import { selectParagraph, selectWord } from "./clickSelection";
import { dragText } from "./dragText";
import { followMouse } from "./followMouse";
import { getPositionFromMouse } from "./getPositionFromMouse";
import { goToBookmark } from "./goToBookmark";
import { startTableResizing, TABLE_HANDLES } from "./resizeTable";

const HEADER = ".layout-page-header";
const FOOTER = ".layout-page-footer";
const HEADERS = `${HEADER}, ${FOOTER}, .hf-inline-editor`;
/** Painted parts that are not the text. */
export const OTHER_PARTS = `${HEADERS}, ${TABLE_HANDLES}`;
const INTERNAL_LINK = 'a[href^="#"]';
const NOTES = ".layout-footnote-area";

/** A press on the painted pages does the first thing that it can mean where it lands. */
export function handlePagesMouseDown(paged: PagedView, event: MouseEvent): void {
  const { editing, pagesContainer, props } = paged;
  const { target } = event;
  if (!editing || !pagesContainer || !(target instanceof HTMLElement)) return;
  if (isRightClick(event)) {
    if (!props.readOnly && !target.closest(OTHER_PARTS)) selectUnderMouse(paged, target, event);
    return;
  }
  if (event.button === 1 && !props.readOnly && !target.closest(OTHER_PARTS)) {
    pasteAtMouse(paged, event);
  }
  if (event.button !== 0) return;
  if (target.closest(INTERNAL_LINK)) {
    consume(event); // the click that follows goes to the bookmark
    return;
  }
  if (props.readOnly) return;
  const isInBody = !target.closest(HEADERS);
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
    // The text of a note can't be written here, and what stands above it is not meant.
    if (!target.closest(NOTES)) selectText(paged, pagesContainer, event);
  }
  paged.focusEditing();
}

/** A mark that lies over the text leaves the press to it. What has opened at the mark stays for the click. */
export function handleMarkMouseDown(paged: PagedView, event: MouseEvent): void {
  const { target, currentTarget } = event;
  if (!(target instanceof Element) || !currentTarget.contains(target)) return;
  consume(event);
  handlePagesMouseDown(paged, event);
}

/** From the press on, with Shift from where the selection began. */
function selectText(paged: PagedView, pagesContainer: HTMLElement, event: MouseEvent): void {
  const { selection } = paged.state ?? {};
  if (!event.shiftKey || !selection) {
    dragText(paged, pagesContainer, placeCaret(paged, event));
    return;
  }
  const $anchor = selection instanceof CellSelection ? selection.$anchorCell : selection.$anchor;
  dragText(paged, pagesContainer, $anchor.pos, event);
}

/** On some systems the release of the middle button pastes what was selected last. */
function pasteAtMouse(paged: PagedView, event: MouseEvent): void {
  const { clientX, clientY } = event;
  const handlePaste = () => placeCaret(paged, { clientX, clientY });
  document.addEventListener("paste", handlePaste, { capture: true });
  const stop = () => document.removeEventListener("paste", handlePaste, { capture: true });
  document.addEventListener("mouseup", () => setTimeout(stop), { capture: true, once: true });
}

/** What comes from another program is pasted where it is dropped. */
export function handlePagesDrop(paged: PagedView, event: DragEvent): void {
  const { editing, props } = paged;
  const { target } = event;
  event.preventDefault(); // the browser would open a file in place of the book
  if (props.readOnly || props.hfEditMode) return;
  if (!(target instanceof Element) || target.closest(`${OTHER_PARTS}, ${NOTES}`)) return;
  placeCaret(paged, event);
  paged.focusEditing();
  const view = editing?.getView();
  if (view) pasteInto(view, event.dataTransfer);
}

function consume(event: MouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

/** What a menu at the mouse is for: what is selected, if the mouse is on it, else what is there. */
function selectUnderMouse(paged: PagedView, target: Element, event: MouseEvent): void {
  const pos = getPositionFromMouse(paged, event.clientX, event.clientY);
  const selected = paged.state?.selection.ranges ?? [];
  const isOnSelected = selected.some(
    ({ $from, $to }) => pos !== null && $from.pos <= pos && pos <= $to.pos && $from.pos < $to.pos,
  );
  const image = findImageElement(target);
  if (image) paged.editing?.setNodeSelection(readPositions(image).start);
  else if (!isOnSelected && !target.closest(NOTES)) placeCaret(paged, event);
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
  const { onHeaderFooterDoubleClick, readOnly } = paged.props;
  const { target, currentTarget, detail: clickCount, clientX, clientY } = event;
  if (!(target instanceof Element) || !currentTarget.contains(target)) return;
  const link = target.closest(INTERNAL_LINK);
  if (link) {
    consume(event);
    const name = link.getAttribute("href")?.slice(1);
    if (name) goToBookmark(paged, name);
    return;
  }
  // A click that comes from the menu has no count.
  const opensAddress = readOnly || clickCount === 0 || event[COMMAND_KEY];
  if (target.closest("a") && !opensAddress) event.preventDefault();

  const area = clickCount === 2 ? findMarginArea(target, clientY) : null;
  if (area && onHeaderFooterDoubleClick) {
    consume(event);
    onHeaderFooterDoubleClick(area.matches(HEADER) ? "header" : "footer", area);
    return;
  }
  if (target.closest(NOTES)) return;
  const pos = clickCount > 1 ? getPositionFromMouse(paged, clientX, clientY) : null;
  if (pos === null) return;
  if (clickCount === 2) selectWord(paged, pos);
  if (clickCount === 3) selectParagraph(paged, pos);
}

/** The header or footer in whose margin a point of the page lies. */
function findMarginArea(target: Element, clientY: number): HTMLElement | null {
  const page = target.closest(".layout-page");
  const text = page?.querySelector(".layout-page-content")?.getBoundingClientRect();
  if (!page || !text) return null;
  if (clientY < text.top) return page.querySelector<HTMLElement>(HEADER);
  return clientY > text.bottom ? page.querySelector<HTMLElement>(FOOTER) : null;
}
