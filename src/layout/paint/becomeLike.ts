/**
 * Makes a painted element look like a new one, and gives back the one that then stands for both. What
 * is already the same stays: a picture does not flicker, and the browser lays out only the new text.
 */
export function becomeLike(shown: HTMLElement, wanted: HTMLElement): HTMLElement {
  if (!takeAttributes(shown, wanted)) return wanted;
  const wantedNodes = [...wanted.childNodes];
  if (wantedNodes.length > MANY_NODES) moveAlong(shown, wantedNodes);
  const shownNodes = [...shown.childNodes];
  for (const [index, node] of wantedNodes.entries()) {
    const shownNode = shownNodes[index];
    if (shownNode) replaceNode(shownNode, node);
    else shown.append(node);
  }
  for (const node of shownNodes.slice(wantedNodes.length)) node.remove();
  return shown;
}

/** Pieces of text in a line. */
const MANY_NODES = 20;

/**
 * A letter in a word of very many pieces moves one of them from each line to the next. Then only the first child is
 * new or gone, and the others need not take each other's looks.
 */
function moveAlong(shown: HTMLElement, wanted: readonly ChildNode[]): void {
  const nodes = [...shown.childNodes];
  const isMoved = (distance: number) =>
    [3, 4, 5].every((index) => looksLike(nodes[index + distance], wanted[index]));
  if (isMoved(0)) return;
  if (isMoved(1)) nodes[0]?.remove();
  else if (isMoved(-1) && wanted[0]) shown.prepend(wanted[0].cloneNode(true));
}

const looksLike = (a: ChildNode | undefined, b: ChildNode | undefined) =>
  a instanceof HTMLElement &&
  b instanceof HTMLElement &&
  a.textContent === b.textContent &&
  a.getAttribute("style") === b.getAttribute("style");

function replaceNode(shown: ChildNode, wanted: ChildNode): void {
  if (isElement(shown) && isElement(wanted)) {
    const standing = becomeLike(shown, wanted);
    if (standing !== shown) shown.replaceWith(standing);
  } else if (shown.nodeName !== wanted.nodeName) {
    shown.replaceWith(wanted);
  } else if (shown.nodeValue !== wanted.nodeValue) {
    shown.nodeValue = wanted.nodeValue;
  }
}

const isElement = (node: ChildNode): node is HTMLElement => node.nodeType === Node.ELEMENT_NODE;

/**
 * Attributes are only given other values: false when some would have to be added or removed, and then
 * `shown` is of no more use.
 */
export function takeAttributes(shown: HTMLElement, wanted: HTMLElement): boolean {
  const names = wanted.getAttributeNames();
  if (shown.localName !== wanted.localName || shown.getAttributeNames().length !== names.length) {
    return false;
  }
  for (const name of names) {
    const value = wanted.getAttribute(name) ?? "";
    const shownValue = shown.getAttribute(name);
    if (shownValue === null) return false;
    if (shownValue !== value) shown.setAttribute(name, value);
  }
  return true;
}
