import type { Mutable } from "../formatting";
import { readAttributes } from "./decodeXml";
import { matchAt, OTHER, TAG, type XmlElement } from "./xml";

/** A tag as it stands in a text. */
export type Tag = Pick<XmlElement, "name" | "attributes" | "start" | "end"> &
  Readonly<{ kind: "start" | "end" | "empty" }>;

/** An element, and which of the others that were looked for it stands in and holds. */
export type FoundElement = Omit<XmlElement, "type" | "localName" | "elements" | "parent"> &
  Readonly<{ parent: FoundElement | null; children: readonly FoundElement[] }>;

const ANY_NAME = /[^\s!?/<>]+/;

/**
 * Finds elements by their names, prefix included, in a part that need not be read whole. They come in the
 * order in which they begin. One that does not end in the text counts as empty.
 */
export function findElements(text: string, names = ANY_NAME): readonly FoundElement[] {
  type OpenElement = Mutable<Omit<FoundElement, "parent" | "children">> & {
    parent: OpenElement | null;
    children: OpenElement[];
  };
  const found: OpenElement[] = [];
  let parent: OpenElement | null = null;
  for (const { kind, name, attributes, start, end } of findTags(text, names)) {
    if (kind !== "end") {
      const element: OpenElement = {
        name,
        attributes,
        start,
        contentStart: end,
        contentEnd: end,
        end,
        parent,
        children: [],
      };
      parent?.children.push(element);
      found.push(element);
      if (kind === "start") parent = element;
    } else if (parent?.name === name) {
      parent.contentEnd = start;
      parent.end = end;
      parent = parent.parent;
    }
  }
  return found;
}

/**
 * The tags of such elements, one after the other. What stands in comments and the like is none, and behind what
 * nobody can read there are none.
 */
export function* findTags(text: string, names = ANY_NAME): Generator<Tag> {
  const next = new RegExp(`<(?:[!?]|/?(?:${names.source})(?=[\\s/>]))`, "g");
  for (let found = next.exec(text); found; found = next.exec(text)) {
    const start = found.index;
    const tag = matchAt(TAG, text, start);
    const [all] = tag ?? matchAt(OTHER, text, start) ?? [];
    if (!all) return;
    const end = start + all.length;
    next.lastIndex = end;
    if (!tag) continue;
    const [, isEnd, name = "", attributes = "", isEmpty] = tag;
    yield {
      kind: isEnd ? "end" : isEmpty ? "empty" : "start",
      name,
      attributes: readAttributes(attributes, () => ""),
      start,
      end,
    };
  }
}
