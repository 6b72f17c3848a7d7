import { Fragment, type Node } from "prosemirror-model";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import type { LayoutSetup } from "./LayoutPipeline";

/**
 * The first `count` blocks of a text, as a text of their own, with the setup of their pages: its last
 * section is the one that goes on behind them.
 */
export function takeBeginning(
  doc: Node,
  count: number,
  setup: LayoutSetup,
): { doc: Node; setup: LayoutSetup } {
  if (count >= doc.childCount) return { doc, setup };
  const sectionProperties = findNextSection(doc.children.slice(count)) ?? setup.sectionProperties;
  const children = doc.children.slice(0, count);
  return { doc: doc.copy(Fragment.from(children)), setup: { ...setup, sectionProperties } };
}

/** A section is described in its last paragraph. */
function findNextSection(nodes: readonly Node[]) {
  for (const node of nodes) {
    const section = node.type.name === "paragraph" && paragraphAttrs(node).sectionProperties;
    if (section) return section;
  }
  return undefined;
}
