import type { PageFragment } from "../paginate/documentLayout";
import {
  applyFragmentAttributes,
  createPaintedElement,
  FRAGMENT_CLASS_NAMES,
  setAttributes,
} from "./paintedPage";

/** An empty box for a fragment whose block cannot be painted; the caller gives it place and size. */
export function renderFragment(
  fragment: PageFragment,
  { document = globalThis.document }: { document?: Document } = {},
): HTMLDivElement {
  const className = `${FRAGMENT_CLASS_NAMES.fragment} ${FRAGMENT_CLASS_NAMES[fragment.kind]}`;
  const element = createPaintedElement(document, "div", className, {
    position: "absolute",
    overflow: "hidden",
  });
  applyFragmentAttributes(element, fragment);
  if (fragment.kind === "image") {
    setAttributes(element, { "data-anchored": fragment.isAnchored || undefined });
    element.style.zIndex = String(fragment.zIndex ?? "");
  }
  return element;
}
