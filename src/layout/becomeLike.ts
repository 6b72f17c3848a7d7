/**
 * Makes a painted element look like a new one, and gives back the one that then stands for both. What
 * is already the same stays: a picture does not flicker, and the browser lays out only the new text.
 */
export function becomeLike(shown: HTMLElement, wanted: HTMLElement): HTMLElement {
  if (!takeAttributes(shown, wanted)) return wanted;
  const shownNodes = [...shown.childNodes];
  const wantedNodes = [...wanted.childNodes];
  for (const [index, node] of wantedNodes.entries()) {
    const shownNode = shownNodes[index];
    if (shownNode) replaceNode(shownNode, node);
    else shown.append(node);
  }
  for (const node of shownNodes.slice(wantedNodes.length)) node.remove();
  return shown;
}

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

/** Attributes are only given other values: false when some would have to be added or removed. */
export function takeAttributes(shown: HTMLElement, wanted: HTMLElement): boolean {
  const isAlike =
    shown.localName === wanted.localName &&
    shown.getAttributeNames().join() === wanted.getAttributeNames().join();
  if (!isAlike) return false;
  for (const { name, value } of wanted.attributes) {
    if (shown.getAttribute(name) !== value) shown.setAttribute(name, value);
  }
  return true;
}
