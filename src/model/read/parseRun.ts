/*
 * Reads a run element into a record of its formatting and its contents in document order.
 * `parseRunContents` sends each child through `parseRunContent`, which chooses by local name, and
 * tells the trace which element each content came from. Pictures become images, while other known
 * but unmodelled elements are kept as raw XML. Children without a case, the properties among them,
 * leave no content.
 */
import { definedFields } from "../definedFields";
import type { Image } from "../drawing";
import type { Run, RunContent } from "../paragraph";
import { isPicture, parseAlternatives, parseImage, parseOldPicture } from "./parseDrawing";
import { parseRunProperties, parseRunPropertyChanges } from "./parseFormatting";
import { parseId } from "./rangeMarkers";
import type { ReadingContext } from "./readingContext";
import { oneOf, onOffAttribute, textAttribute } from "./readProperties";
import {
  findChild,
  getAttribute,
  getChildElements,
  serializeStandalone,
  type XmlElement,
} from "./xml";

/**
 * A run without `rPr` returns early and has no formatting field at all. Otherwise the formatting
 * is read first, because the property changes are read with it at hand.
 */
export function parseRun(run: XmlElement, context: ReadingContext): Run {
  const content = parseRunContents(run, context);
  const properties = findChild(run, "rPr");
  if (!properties) return { type: "run", content };

  const formatting = parseRunProperties(properties, context.theme);
  const propertyChanges = parseRunPropertyChanges(properties, context.theme, formatting);
  return definedFields<Run>({ type: "run", content, formatting, propertyChanges });
}

export const parseRunContents = (run: XmlElement, context: ReadingContext): RunContent[] =>
  getChildElements(run).flatMap((child) => {
    const content = parseRunContent(child, context);
    if (content) context.trace?.read(content, child);
    return content ?? [];
  });

function parseRunContent(element: XmlElement, context: ReadingContext): RunContent | undefined {
  switch (element.localName) {
    case "t":
      return parseTextContent(element);
    case "tab":
    case "softHyphen":
    case "noBreakHyphen":
      return { type: element.localName };
    case "br":
      return parseBreakContent(element);
    case "cr":
      // A carriage return is stored as an explicit text wrapping break, while a plain `br` has no
      // `breakType`.
      return { type: "break", breakType: "textWrapping" };
    case "sym":
      return parseSymbolContent(element);
    case "footnoteReference":
      // The id comes out as a number even when it is damaged: "12b" gives 12 and "x" gives 0.
      return { type: "footnoteRef", id: parseId(element) };
    case "endnoteReference":
      return { type: "endnoteRef", id: parseId(element) };
    case "fldChar":
      return parseFieldChar(element);
    // The field code keeps its spaces, so " PAGE " stays as written.
    case "instrText":
      return { type: "instrText", text: characterData(element) };
    case "drawing":
      return parseDrawingContent(element, context);
    case "AlternateContent":
      // If no image can be made of the alternatives, the whole element is kept, with all its
      // choices.
      return imageOrElement(parseAlternatives(element, context), element);
    case "pict":
      return imageOrElement(parseOldPicture(element, context), element);
    case "object":
    case "ruby":
    case "ptab":
      return keepElement(element);
    default:
      return undefined;
  }
}

function parseTextContent(element: XmlElement): RunContent {
  // The text is not trimmed in either case; `preserveSpace` just records the attribute, and is
  // left out instead of being false.
  const text = characterData(element);
  return getAttribute(element, "xml", "space") === "preserve"
    ? { type: "text", text, preserveSpace: true }
    : { type: "text", text };
}

/** The text directly inside an element, CDATA sections included. */
export function characterData({ elements }: XmlElement): string {
  // Text and CDATA are joined in order, so ` a` followed by a CDATA `&` gives " a&". Child
  // elements are not entered.
  let text = "";
  for (const node of elements) {
    if (node.type === "text") text += node.text;
    else if (node.type === "cdata") text += node.cdata;
  }
  return text;
}

/**
 * A word outside the list gives undefined, so a break of an unknown type is still a break, without
 * `breakType`.
 */
const parseBreakType = oneOf("page", "column", "textWrapping");
const parseBreakClear = oneOf("none", "left", "right", "all");

const parseBreakContent = (element: XmlElement): RunContent =>
  definedFields<RunContent>({
    type: "break",
    breakType: parseBreakType(textAttribute(element, "type")),
    clear: parseBreakClear(textAttribute(element, "clear")),
  });

/**
 * Missing attributes become empty strings, so that `font` and `char` are strings in any symbol.
 */
const parseSymbolContent = (element: XmlElement): RunContent => ({
  type: "symbol",
  font: textAttribute(element, "font") ?? "",
  char: textAttribute(element, "char") ?? "",
});

const parseFieldCharType = oneOf("begin", "separate", "end");

/**
 * A field character with a missing or unknown type counts as "begin". The flags are read for all
 * three types, not for "begin" alone.
 */
const parseFieldChar = (element: XmlElement): RunContent =>
  definedFields<RunContent>({
    type: "fieldChar",
    charType: parseFieldCharType(textAttribute(element, "fldCharType")) ?? "begin",
    ...parseFieldFlags(element),
  });

/** What the begin character of a field and a simple field say alike. */
export const parseFieldFlags = (element: XmlElement) => ({
  fldLock: onOffAttribute(element, "fldLock") || undefined,
  dirty: onOffAttribute(element, "dirty") || undefined,
});

/** Charts, diagrams, groups and text boxes are kept as they are: the model knows only pictures. */
function parseDrawingContent(drawing: XmlElement, context: ReadingContext): RunContent | undefined {
  // Two different outcomes: a drawing from which no image can be read is dropped, as an empty
  // `w:drawing` is, while one that gives an image but is no picture is kept as raw XML.
  const image = parseImage(drawing, context);
  if (!image) return undefined;
  return imageOrElement(isPicture(drawing) ? image : undefined, drawing);
}

const imageOrElement = (image: Image | undefined, element: XmlElement): RunContent =>
  image ? { type: "drawing", image } : keepElement(element);

/**
 * Written so that it can stand alone: the namespaces that the element uses are declared on it.
 */
const keepElement = (element: XmlElement): RunContent => ({
  type: "rawXml",
  xml: serializeStandalone(element),
});
