import { getChildElements, type XmlElement } from "../../model/read/xml";
import { childOrderOf, elementName, insertInOrder } from "../write/childOrder";
import { readElement } from "../write/readElement";
import { attributes } from "../write/xmlText";
import { withoutEnd } from "./partText";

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

  for (const childName of new Set([...old.content, ...present.content].map(elementName))) {
    const isChild = (text: string) => elementName(text) === childName;
    const childOf = ({ content }: ParsedElement) => {
      const texts = content.filter(isChild);
      return { text: texts.join(""), isOnly: texts.length === 1 };
    };
    const [childInFile, oldChild, child] = [childOf(inFile), childOf(old), childOf(present)];
    if (child.text === oldChild.text) continue;
    const place = content.findIndex(isChild);
    if (place < 0) {
      const isOrdered = child.isOnly && childOrderOf(childName).length > 0;
      const added = isOrdered ? carryEditOver(childName, "", "", child.text) : child.text;
      if (added) insertInOrder(content, added, order);
      continue;
    }
    // One that holds others may say more in the file than the model knows. Where the model says nothing any
    // more, only the look of a paragraph's end does.
    const isCarried =
      [childInFile, oldChild].every(({ isOnly }) => isOnly) &&
      (child.isOnly || childName === "w:rPr") &&
      [childInFile, child].some(({ text }) => text && read(text).content.length > 1);
    const edited = isCarried
      ? carryEditOver(childName, childInFile.text, oldChild.text, child.text)
      : child.text;
    for (const [index, text] of content.entries()) {
      if (isChild(text)) content[index] = index === place ? edited : "";
    }
  }
  const tag = editTag(inFile, old.element, present.element);
  const inner = content.join("");
  if (inner) return `${tag}>${inner}</${element.name}>`;
  return after || tag !== `<${name}` ? `${tag}/>` : "";
}

type ParsedElement = Readonly<{
  text: string;
  element: XmlElement;
  /** The texts of the child elements and of the white space between them. */
  content: string[];
}>;

function read(text: string): ParsedElement {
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
function editTag({ text, element }: ParsedElement, before: XmlElement, after: XmlElement): string {
  const names = new Set([...before.attributes.keys(), ...after.attributes.keys()]);
  const changed = [...names].filter(
    (name) => before.attributes.get(name) !== after.attributes.get(name),
  );
  if (changed.length === 0) {
    return withoutEnd(text.slice(element.start, element.contentStart));
  }
  const edited = Object.fromEntries<string | undefined>(element.attributes);
  for (const name of changed) edited[name] = after.attributes.get(name);
  return `<${element.name}${attributes(edited)}`;
}
