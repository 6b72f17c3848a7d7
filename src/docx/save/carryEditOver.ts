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
  const empty = `<${name}/>`;
  const [inFile, old, present] = [
    read(source || empty),
    read(before || empty),
    read(after || empty),
  ];
  const { element, content } = inFile;
  const known = childOrderOf(element.name);
  const order = known.length > 0 ? known : present.content.map(elementName);

  for (const child of new Set([...old.content, ...present.content].map(elementName))) {
    const isChild = (piece: string) => elementName(piece) === child;
    const pieces = [inFile, old, present].map((part) => part.content.filter(isChild));
    const [here = "", was, is = ""] = pieces.map((some) => some.join(""));
    if (is === was) continue;
    const place = content.findIndex(isChild);
    const isOnly = pieces.every(({ length }) => length === 1);
    if (place < 0) {
      const isOrdered = pieces[2]?.length === 1 && childOrderOf(child).length > 0;
      const added = isOrdered ? carryEditOver(child, "", "", is) : is;
      if (added) insertInOrder(content, added, order);
    } else {
      // One that holds others may say more in the file than the model knows.
      const isCarried = isOnly && [here, is].some((text) => read(text).content.length > 1);
      const edited = isCarried ? carryEditOver(child, here, was ?? "", is) : is;
      for (const [index, piece] of content.entries()) {
        if (isChild(piece)) content[index] = index === place ? edited : "";
      }
    }
  }
  const tag = editTag(inFile, old.element, present.element);
  const inner = content.join("");
  if (inner) return `${tag}>${inner}</${element.name}>`;
  return after || tag !== `<${name}` ? `${tag}/>` : "";
}

type Part = Readonly<{
  text: string;
  element: XmlElement;
  /** The child elements and the white space between them, piece by piece. */
  content: string[];
}>;

function read(text: string): Part {
  const element = readElement(text);
  const content: string[] = [];
  let at = element.contentStart;
  for (const { start, end } of getChildElements(element)) {
    content.push(text.slice(at, start), text.slice(start, end));
    at = end;
  }
  return { text, element, content: [...content, text.slice(at, element.contentEnd)] };
}

/** The start tag with the changes of an edit, without the bracket that ends it. */
function editTag({ text, element }: Part, before: XmlElement, after: XmlElement): string {
  const names = new Set([...before.attributes.keys(), ...after.attributes.keys()]);
  const changed = [...names].filter(
    (name) => before.attributes.get(name) !== after.attributes.get(name),
  );
  if (changed.length === 0) {
    return text.slice(element.start, element.contentStart).replace(/\s*\/?>$/, "");
  }
  const edited = Object.fromEntries<string | undefined>(element.attributes);
  for (const name of changed) edited[name] = after.attributes.get(name);
  return `<${element.name}${attributes(edited)}`;
}
