import type { Node } from "prosemirror-model";
import { commonStretches, type Stretch } from "../../../model/commonStretches";
import { sourceOfText } from "../../schema/base/TextsStep";
import { noteMarkOf } from "../../schema/marks/noteNumbers";
import { schema } from "../../schema/schema";
import { isWriting } from "./inlineNodes";

/**
 * What two lists of nodes have in common as text. Nodes that are still there need no comparison, nor do those of
 * which it is known: a whole book can stand in one paragraph.
 */
export function commonText(before: readonly Node[], present: readonly Node[]): Stretch[] {
  const spell = createSpelling();
  const textOf = (nodes: readonly Node[]) => nodes.map(spell).join("");
  const indices = new Map(before.map((node, index) => [node, index]));
  const still = present.flatMap((node, after) => {
    const source = indices.has(node) ? undefined : sourceOfText(node);
    const index = indices.get(source?.node ?? node);
    return index === undefined ? [] : { index, after, kept: source?.kept };
  });
  const isInOrder = still.every(({ index }, place) => index > (still[place - 1]?.index ?? -1));
  const stretches: Stretch[] = [];
  let at = { before: 0, after: 0 };
  const goOn = (common: readonly Stretch[], before: number, after: number) => {
    for (const { length, ...place } of common) {
      stretches.push({ before: at.before + place.before, after: at.after + place.after, length });
    }
    at = { before: at.before + before, after: at.after + after };
  };
  const sources = present.map((node) => sourceOfText(node) ?? { node, kept: undefined });
  const isRestyled =
    still.length < present.length &&
    sources.some(({ kept }) => kept) &&
    textOf(sources.map(({ node }) => node)) === textOf(before);
  if (isRestyled) {
    // What was changed is known of text that had got another look before.
    for (const [index, { node, kept }] of sources.entries()) {
      const length = lengthOf(node);
      goOn(kept ?? [{ before: 0, after: 0, length }], length, lengthOf(present[index] ?? node));
    }
    return stretches;
  }
  let from = { index: 0, after: 0 };
  const end = { index: before.length, after: present.length, kept: undefined };
  for (const to of [...(isInOrder ? still : []), end]) {
    const old = textOf(before.slice(from.index, to.index));
    const now = textOf(present.slice(from.after, to.after));
    goOn(old && now ? commonStretches(old, now) : [], old.length, now.length);
    const [source, node] = [before[to.index], present[to.after]];
    const length = node ? lengthOf(node) : 0;
    goOn(to.kept ?? [{ before: 0, after: 0, length }], source ? lengthOf(source) : 0, length);
    from = { index: to.index + 1, after: to.after + 1 };
  }
  return stretches;
}

/** How many characters stand for a node. */
export const lengthOf = (node: Node) => (isWriting(node) ? node.nodeSize : 1);

// Halves of characters that count as two, so that no text can hold one alone.
const FIRST_OBJECT = 0xdc00;
const MAX_OBJECTS = 0x400;

/** Writes an object, such as a picture, as one character: the same one for the same object. */
function createSpelling(): (node: Node) => string {
  const places = new Map<string, number>();
  return (node) => {
    if (isWriting(node)) return node.text ?? "";
    const name = nameOfObject(node);
    const index = places.get(name) ?? places.size;
    places.set(name, index);
    return String.fromCharCode(FIRST_OBJECT + (index % MAX_OBJECTS));
  };
}

/**
 * A picture stays the same when its size or place changes, and a page break when its change is settled; other
 * objects show in their attributes.
 */
function nameOfObject(node: Node): string {
  if (node.type === schema.nodes.pageBreak) return node.type.name;
  const { src, rId } = node.attrs;
  const isImage = node.type === schema.nodes.image;
  const attrs = isImage ? { src, rId } : (noteMarkOf(node)?.attrs ?? node.attrs);
  return JSON.stringify([node.type.name, attrs]);
}
