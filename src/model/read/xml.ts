import type { Mutable } from "../formatting";
import { decodeText, type Refuse, readAttributes } from "./decodeXml";

/**
 * An element of a parsed part. Names are kept as written, prefix included; namespaces are never
 * resolved.
 */
export type XmlElement = Readonly<{
  type: "element";
  name: string;
  /** The name without its prefix. */
  localName: string;
  /** By their names as written. */
  attributes: ReadonlyMap<string, string>;
  /** The child nodes in document order, white space between elements included. */
  elements: readonly XmlNode[];
  /** Null for a root element. */
  parent: XmlElement | null;
  /**
   * Where the element and, between its tags, its content stand in the text they were parsed from,
   * in UTF-16 units. The content of an element without an end tag begins and ends at its end.
   */
  start: number;
  contentStart: number;
  contentEnd: number;
  end: number;
}>;

export type XmlNode =
  | XmlElement
  | Readonly<{ type: "text"; text: string }>
  | Readonly<{ type: "cdata"; cdata: string }>;

/** An element, or the document node that `parseXml` returns. */
export type XmlParent = Readonly<{ elements: readonly XmlNode[] }>;

type OpenElement = Mutable<Omit<XmlElement, "elements">> & { elements: XmlNode[] };

/** Each level takes room on the stack of whoever walks the tree. No program writes half as many. */
const MAX_DEPTH = 400;

/** A part that is no XML. */
export class MalformedXmlError extends Error {
  constructor(
    reason: string,
    /** Up to where it can be read, from 0 to 1. */
    readonly readableShare: number,
  ) {
    super(`malformed XML (${reason})`);
  }
}

export const TAG =
  /<(\/?)([^\s"'/<=>!?][^\s"'/<=>]*)((?:\s+[^\s"'/<=>]+\s*=\s*(?:"[^<"]*"|'[^<']*'))*)\s*(\/?)>/y;
/** Comments, CDATA, instructions and the document type. */
export const OTHER = /<!--.*?-->|<!\[CDATA\[(.*?)\]\]>|<\?.*?\?>|<!DOCTYPE[^[>]*(?:\[.*?\]\s*)?>/sy;

/** What stands at a place in a text; null where it is nothing of the kind. */
export function matchAt(pattern: RegExp, text: string, at: number): RegExpExecArray | null {
  pattern.lastIndex = at;
  return pattern.exec(text);
}

/**
 * Reads a part into a tree and returns the node above its root element. Throws on malformed text.
 * `take` is offered each element as it ends; one that it takes leaves the tree, so that a long part
 * need not stand in memory whole.
 *
 * Every book waits for this, so it leaps from tag to tag and reads each at once.
 */
export function parseXml(text: string, take?: (element: XmlElement) => boolean): XmlParent {
  const root: { elements: XmlNode[] } = { elements: [] };
  const open: OpenElement[] = [];
  let at = 0;
  const refuse: Refuse = (reason) => {
    throw new MalformedXmlError(reason, at / text.length);
  };
  const end = (element: OpenElement) => {
    if (take?.(element)) (open.at(-1) ?? root).elements.pop();
  };

  while (at < text.length) {
    const start = text.indexOf("<", at);
    const characters = text.slice(at, start < 0 ? text.length : start);
    const parent = open.at(-1);
    if (!parent && characters.trim()) refuse("text outside of the root element");
    if (parent && characters) {
      parent.elements.push({ type: "text", text: decodeText(characters, refuse) });
    }
    if (start < 0) break;

    at = start;
    const tag = matchAt(TAG, text, at);
    const [all, cdata] = tag ?? matchAt(OTHER, text, at) ?? refuse("a broken tag");
    at += all.length;
    if (!tag) {
      if (cdata !== undefined) parent?.elements.push({ type: "cdata", cdata });
      continue;
    }
    const [, isEnd, name = "", attributes = "", isEmpty] = tag;
    if (isEnd) {
      if (parent?.name !== name) return refuse(`an end of ${name} that has not begun`);
      open.pop();
      parent.contentEnd = start;
      parent.end = at;
      end(parent);
      continue;
    }
    if (!parent && getChildElements(root).length > 0) refuse("a second root element");
    if (open.length === MAX_DEPTH) throw new Error("too many things lie inside each other in it");
    const element: OpenElement = {
      type: "element",
      name,
      localName: getLocalName(name),
      attributes: readAttributes(attributes, refuse),
      elements: [],
      parent: parent ?? null,
      start,
      contentStart: at,
      contentEnd: at,
      end: at,
    };
    (parent ?? root).elements.push(element);
    if (isEmpty) end(element);
    else open.push(element);
  }
  const unended = open.at(-1);
  return unended ? refuse(`no end of ${unended.name}`) : root;
}

/** The element whose tag begins at `start`. What stands behind it is not read. */
export function readElementAt(text: string, start: number): XmlElement | undefined {
  let read: XmlElement | undefined;
  try {
    parseXml(text.slice(start), (element) => {
      if (element.parent) return false;
      read = element;
      throw new Error("The rest is not wanted.");
    });
  } catch {
    // It ends there, or where the text is damaged.
  }
  return read;
}

/** The root element of a part that may be missing or damaged; a fault goes to the log. */
export function parseXmlDocument(
  text: string,
  take?: Parameters<typeof parseXml>[1],
): XmlElement | undefined {
  try {
    return getChildElements(parseXml(text, take))[0];
  } catch (error) {
    console.warn("Failed to parse XML:", error);
    return undefined;
  }
}

export function getLocalName(name: string): string {
  const colon = name.indexOf(":");
  return colon < 0 ? name : name.slice(colon + 1);
}

export const getChildElements = (parent: XmlParent | undefined): XmlElement[] =>
  parent?.elements.filter((node) => node.type === "element") ?? [];

/** The first child element of that name, whatever its prefix. */
export function findChild(
  parent: XmlParent | undefined,
  localName: string,
): XmlElement | undefined {
  if (!parent) return undefined;
  for (const node of parent.elements) {
    if (node.type === "element" && node.localName === localName) return node;
  }
  return undefined;
}

/** Every child element of that name, whatever its prefix. */
export const findChildren = (parent: XmlParent | undefined, localName: string): XmlElement[] =>
  getChildElements(parent).filter((child) => child.localName === localName);

/** An attribute under `prefix` or, failing that, without any; one under another prefix is foreign. */
export function getAttribute(
  element: XmlElement | undefined,
  prefix: string | null,
  name: string,
): string | undefined {
  if (!element) return undefined;
  const { attributes } = element;
  return (
    (prefix === null ? undefined : attributes.get(`${prefix}:${name}`)) ?? attributes.get(name)
  );
}

/** The integer at the start of an attribute: "12.7" gives 12, "auto" nothing. */
export function parseNumericAttribute(
  element: XmlElement | undefined,
  prefix: string | null,
  name: string,
): number | undefined {
  const value = Number.parseInt(getAttribute(element, prefix, name) ?? "", 10);
  return Number.isNaN(value) ? undefined : value;
}

/** An on/off property: on when the element stands there, unless its value says otherwise. */
export function parseBooleanElement(element: XmlElement | undefined, prefix = "w"): boolean {
  if (!element) return false;
  const value = getAttribute(element, prefix, "val");
  return value !== "0" && value !== "false" && value !== "off";
}

/** The text of an element and all below it, CDATA sections left out. */
export function getTextContent(node: XmlNode | undefined): string {
  switch (node?.type) {
    case "text":
      return node.text;
    case "element":
      return node.elements.map(getTextContent).join("");
    default:
      return "";
  }
}

/** A node as XML text, with only the namespace declarations that stood on it. */
export function serializeElement(node: XmlNode): string {
  switch (node.type) {
    case "text":
      return escapeText(node.text);
    case "cdata":
      return `<![CDATA[${node.cdata}]]>`;
    case "element": {
      const attributes = [...node.attributes]
        .map(([name, value]) => ` ${name}="${escapeAttribute(value)}"`)
        .join("");
      if (node.elements.length === 0) return `<${node.name}${attributes}/>`;
      const content = node.elements.map(serializeElement).join("");
      return `<${node.name}${attributes}>${content}</${node.name}>`;
    }
  }
}

/**
 * An element as XML text that can stand anywhere: with the declarations of the prefixes that it uses
 * and that its surroundings declared.
 */
export function serializeStandalone(element: XmlElement): string {
  const declarations = new Map<string, string>();
  for (const prefix of prefixesIn(element)) {
    const namespace = inheritedAttribute(element, `xmlns:${prefix}`);
    if (namespace !== undefined) declarations.set(`xmlns:${prefix}`, namespace);
  }
  return serializeElement({
    ...element,
    attributes: new Map([...declarations, ...element.attributes]),
  });
}

/** Every prefix that a name in the element bears, its own included. */
export function prefixesIn(element: XmlElement, prefixes = new Set<string>()): ReadonlySet<string> {
  const names = [element.name, ...element.attributes.keys()];
  for (const name of names) {
    const colon = name.indexOf(":");
    if (colon > 0) prefixes.add(name.slice(0, colon));
  }
  // Alternatives name the prefixes of what a program must know to choose them.
  for (const prefix of element.attributes.get("Requires")?.split(/\s+/) ?? []) prefixes.add(prefix);
  for (const child of getChildElements(element)) prefixesIn(child, prefixes);
  return prefixes;
}

function inheritedAttribute(element: XmlElement, name: string): string | undefined {
  for (let at: XmlElement | null = element; at; at = at.parent) {
    const value = at.attributes.get(name);
    if (value !== undefined) return value;
  }
  return undefined;
}

// A parser turns a bare carriage return into a line feed, and in attributes any of the three into a
// space; only a reference survives.
const escapeText = (text: string) =>
  text
    .replaceAll("&", "&amp;")
    .replaceAll("<", "&lt;")
    .replaceAll(">", "&gt;")
    .replaceAll("\r", "&#13;");
const escapeAttribute = (value: string) =>
  escapeText(value).replaceAll('"', "&quot;").replaceAll("\t", "&#9;").replaceAll("\n", "&#10;");
