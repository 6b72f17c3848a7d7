import type { LayoutPage } from "./documentLayout";
import type { FlowBlock } from "./flowBlock";
import { buildPageRenderArgs, renderPage } from "./pagePainting";
import { type BlockLookup, PAGE_CLASS_NAMES, type RenderPagesOptions } from "./paintedPage";

/** The block that each painted fragment shows. */
const shownBlocks = new WeakMap<Element, FlowBlock>();

export function paintPage(
  page: LayoutPage,
  totalPages: number,
  options: RenderPagesOptions,
): HTMLElement {
  const { context, pageOptions } = buildPageRenderArgs(page, totalPages, options);
  const painted = renderPage(page, context, pageOptions);
  for (const fragment of findContent(painted)?.children ?? []) {
    const block = options.blockLookup?.get(fragment.getAttribute("data-block-id") ?? "")?.block;
    if (block) shownBlocks.set(fragment, block);
  }
  return painted;
}

export const findContent = (page: Element) =>
  page.querySelector(`:scope > .${PAGE_CLASS_NAMES.content}`);

/**
 * Makes a painted page look as it would if it were painted now. What does so already stays in
 * place: the browser lays out only what changed, and pictures do not flicker.
 */
export function repaintPage(
  shown: Element,
  page: LayoutPage,
  totalPages: number,
  options: RenderPagesOptions,
): void {
  movePositions(shown, options.blockLookup);
  const painted = paintPage(page, totalPages, options);
  copyStyle(painted, shown);
  const parts = [...painted.children];
  for (const [index, shownPart] of [...shown.children].entries()) {
    const part = parts[index];
    if (!part || shownPart.isEqualNode(part)) continue;
    if (part.className === PAGE_CLASS_NAMES.content) repaintContent(shownPart, part);
    else shownPart.replaceWith(part);
  }
}

function repaintContent(shown: Element, painted: Element): void {
  copyStyle(painted, shown);
  const shownParts = new Map([...shown.children].map((part) => [nameOfPart(part), part]));
  const parts = [...painted.children].map((part) => {
    const shownPart = shownParts.get(nameOfPart(part));
    if (!shownPart) return part;
    copyStyle(part, shownPart); // often it has only moved up or down
    if (!shownPart.isEqualNode(part)) return part;
    const block = shownBlocks.get(part);
    if (block) shownBlocks.set(shownPart, block);
    return shownPart;
  });
  placeChildren(shown, parts);
}

/** Leaves the children alone that already stand where they belong. */
export function placeChildren(parent: Element, children: readonly Element[]): void {
  const staying = new Set(children);
  for (const child of [...parent.children]) if (!staying.has(child)) child.remove();
  for (const [index, child] of children.entries()) {
    const standing = parent.children[index];
    if (standing !== child) parent.insertBefore(child, standing ?? null);
  }
}

/** Tells the fragments of a page apart; the layers around them have a class of their own. */
const nameOfPart = (part: Element) =>
  ["data-block-id", "data-from-line", "data-from-row"]
    .map((name) => part.getAttribute(name))
    .join() + part.className;

function copyStyle(from: Element, to: Element): void {
  const style = from.getAttribute("style") ?? "";
  if (to.getAttribute("style") !== style) to.setAttribute("style", style);
}

/**
 * Lets the positions and ids on a painted page follow their blocks, which move with every letter
 * that is typed before them.
 */
export function movePositions(page: Element, blockLookup: BlockLookup | undefined): void {
  const content = findContent(page);
  if (!content || !blockLookup) return;
  const fragments = [...content.children].flatMap((element) => {
    const shownBlock = shownBlocks.get(element);
    const block = shownBlock && blockLookup.get(shownBlock.id)?.block;
    return block ? [{ element, block, ...readRange(element) }] : [];
  });

  // Floating pictures lie in a layer of their own, apart from their paragraphs.
  for (const picture of content.getElementsByClassName("layout-page-floating-image")) {
    const { start } = readRange(picture);
    const owner = fragments.find((fragment) => fragment.start <= start && start < fragment.end);
    if (owner) move(picture, (owner.block.pmStart ?? owner.start) - owner.start);
  }
  for (const { element, block, start } of fragments) {
    const distance = (block.pmStart ?? start) - start;
    if (distance !== 0) {
      move(element, distance);
      for (const inner of element.querySelectorAll(POSITIONED)) move(inner, distance);
    }
    if (element.getAttribute("data-block-id") !== block.id) rename(element, block.id);
  }
}

const POSITION_ATTRIBUTES = ["data-pm-start", "data-pm-end", "data-table-pm-start"];
const POSITIONED = POSITION_ATTRIBUTES.map((name) => `[${name}]`).join();

const readRange = (element: Element) => ({
  start: Number(element.getAttribute("data-pm-start")),
  end: Number(element.getAttribute("data-pm-end")),
});

function move(element: Element, distance: number): void {
  for (const name of POSITION_ATTRIBUTES) {
    const position = element.getAttribute(name);
    if (position !== null) element.setAttribute(name, String(Number(position) + distance));
  }
}

function rename(fragment: Element, blockId: string): void {
  fragment.setAttribute("data-block-id", blockId);
  for (const handle of fragment.querySelectorAll("[data-table-block-id]")) {
    handle.setAttribute("data-table-block-id", blockId);
  }
}
