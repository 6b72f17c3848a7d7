import { getChildElements, type XmlElement } from "../../model/read/xml";
import { childOrderOf, elementName, insertInOrder } from "../write/childOrder";
import { readElement } from "../write/readElement";
import { attributes } from "../write/xmlText";

/**
 * The element `name` as it stands in the file, with the changes of an edit. The model does not know
 * all that an element may say, so `before` and `after` hold what one and the same writer makes of the
 * record as read and as edited: only where they differ does `source` change. An absent element is "".
 */
export function carryEditOver(name: string, source: string, before: string, after: string): string {
  if (before === after) return source;
  const edited = editPart(
    readPart(source || `<${name}/>`),
    readPart(before || `<${name}/>`),
    readPart(after || `<${name}/>`),
  );
  return edited === `<${name}/>` && !after ? "" : edited;
}

/** An element and the text in which its positions count. */
type Part = Readonly<{ text: string; element: XmlElement }>;

const readPart = (text: string): Part => ({ text, element: readElement(text) });

const textOf = ({ text, element }: Part) => text.slice(element.start, element.end);

function editPart(source: Part, before: Part, after: Part): string {
  const [old, present] = [childrenByName(before), childrenByName(after)];
  const inFile = childrenByName(source);
  const known = childOrderOf(source.element.name);
  const order = known.length > 0 ? known : [...present.keys()];
  const content = contentOf(source);

  for (const name of new Set([...old.keys(), ...present.keys()])) {
    const [oldParts = [], parts = [], sourceParts = []] = [old, present, inFile].map((children) =>
      children.get(name),
    );
    const text = parts.map(textOf).join("");
    if (text === oldParts.map(textOf).join("")) continue;

    const place = content.findIndex((piece) => elementName(piece) === name);
    if (place < 0) {
      const isOrdered = childOrderOf(name).length > 0 && parts.length === 1;
      const added = isOrdered ? carryEditOver(name, "", "", text) : text;
      if (added) insertInOrder(content, added, order);
      continue;
    }
    const [only, oldOnly, sourceOnly] = [parts, oldParts, sourceParts].map(onlyOne);
    const isContainer = [only, sourceOnly].some((part) => part && hasChildren(part));
    const edited =
      only && oldOnly && sourceOnly && isContainer ? editPart(sourceOnly, oldOnly, only) : text;
    for (const [index, piece] of content.entries()) {
      if (elementName(piece) === name) content[index] = index === place ? edited : "";
    }
  }
  const { name } = source.element;
  const inner = content.join("");
  const start = editStartTag(source, before, after);
  return inner ? `${start}>${inner}</${name}>` : `${start}/>`;
}

const onlyOne = (parts: readonly Part[]) => (parts.length === 1 ? parts[0] : undefined);
const hasChildren = ({ element }: Part) => getChildElements(element).length > 0;

function childrenByName({ text, element }: Part): ReadonlyMap<string, readonly Part[]> {
  const byName = new Map<string, Part[]>();
  for (const child of getChildElements(element)) {
    const part = { text, element: child };
    const parts = byName.get(child.name);
    if (parts) parts.push(part);
    else byName.set(child.name, [part]);
  }
  return byName;
}

/** The child elements and the white space between them, piece by piece. */
function contentOf({ text, element }: Part): string[] {
  const pieces: string[] = [];
  let at = element.contentStart;
  for (const child of getChildElements(element)) {
    pieces.push(text.slice(at, child.start), text.slice(child.start, child.end));
    at = child.end;
  }
  return [...pieces, text.slice(at, element.contentEnd)];
}

/** Without the bracket that ends it. */
function editStartTag({ text, element }: Part, before: Part, after: Part): string {
  const [old, present] = [before.element.attributes, after.element.attributes];
  const names = new Set([...old.keys(), ...present.keys()]);
  const changed = [...names].filter((name) => old.get(name) !== present.get(name));
  if (changed.length === 0) {
    return text.slice(element.start, element.contentStart).replace(/\s*\/?>$/, "");
  }
  const edited = Object.fromEntries<string | undefined>(element.attributes);
  for (const name of changed) edited[name] = present.get(name);
  return `<${element.name}${attributes(edited)}`;
}
