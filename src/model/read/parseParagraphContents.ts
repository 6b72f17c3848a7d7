/*
 * Reads the children of a paragraph, or of an element within one, into a flat list of items.
 * `parseItem` picks a reader by local name, and the readers for links, controls, changes and
 * simple fields come back to `parseParagraphContents` for their insides. What a record cannot hold
 * is not forced into it: `wrapItems` splits the wrapper around it, so one element may give several
 * items. Fields leave here as simple fields or as runs with field characters, which the caller has
 * yet to assemble.
 */
import { definedFields } from "../definedFields";
import { groupBy } from "../inlines";
import {
  type Hyperlink,
  isChangeable,
  isLinkChild,
  isRun,
  isTrackedChange,
  type LinkChild,
  type MathEquation,
  type ParagraphContent,
  type TrackedChange,
} from "../paragraph";
import { parseSdtProperties } from "./contentControls";
import { parseHyperlink } from "./parseHyperlink";
import { parseRun } from "./parseRun";
import { parseRangeMarker } from "./rangeMarkers";
import type { ReadingContext } from "./readingContext";
import { fieldRuns, parseSimpleField } from "./simpleFields";
import { normalizeDeletionContentElement, parseTrackedChangeInfo } from "./trackedChanges";
import {
  findChild,
  getChildElements,
  getTextContent,
  serializeElement,
  serializeStandalone,
  type XmlElement,
} from "./xml";

/**
 * Reads what stands inside a paragraph or inside an element within one, in document order. Fields
 * are still the runs that they are written as.
 */
export function parseParagraphContents(
  container: XmlElement,
  context: ReadingContext,
): ParagraphContent[] {
  // Inner items are reported to the trace before outer ones. An item in a looked-through element
  // is reported twice: first with its own element, then with the element around it.
  return getChildElements(container).flatMap((child) => {
    const items = parseItem(child, context);
    for (const item of items) context.trace?.read(item, child);
    return items;
  });
}

/** These count as if what they hold stood in their place. */
const LOOKED_THROUGH = new Set(["smartTag", "customXml", "dir", "bdo"]);

/**
 * The result is a list because one element may give no item, one or several. The local name alone
 * decides, whatever the prefix.
 */
function parseItem(element: XmlElement, context: ReadingContext): ParagraphContent[] {
  if (LOOKED_THROUGH.has(element.localName)) return parseParagraphContents(element, context);
  switch (element.localName) {
    case "r":
      return [parseRun(element, context)];
    case "hyperlink":
      return parseLinkItems(element, context);
    case "fldSimple":
      return parseFieldItems(element, context);
    case "sdt":
      return parseControlItems(element, context);
    case "ins":
      return parseChangeItems("insertion", element, context);
    case "moveTo":
      return parseChangeItems("moveTo", element, context);
    case "del":
      // Deleted content is normalized before it is read, since `parseRunContent` knows `t` but not
      // `delText`. The same goes for `moveFrom` below.
      return parseChangeItems("deletion", normalizeDeletionContentElement(element), context);
    case "moveFrom":
      return parseChangeItems("moveFrom", normalizeDeletionContentElement(element), context);
    case "oMath":
      return [parseEquation("inline", element)];
    case "oMathPara":
      return [parseEquation("block", element)];
    case "AlternateContent":
    case "subDoc":
      return [{ type: "rawXml", xml: serializeStandalone(element) }];
    default: {
      const marker = parseRangeMarker(element);
      // An element that is no range marker either gives no item. That is where the paragraph's own
      // `pPr` drops out; `parseParagraph` reads it separately.
      return marker ? [marker] : [];
    }
  }
}

/**
 * A link cannot hold a tracked change, so the nesting is turned around. For `a`, an inserted `b`
 * and `c`, `wrapItems` first gives link[a], insertion[b], link[c]; `wrapInside` then makes the
 * middle one insertion[link[b]]. Each piece is built from the same element and so leads to the
 * same place.
 */
function parseLinkItems(element: XmlElement, context: ReadingContext): ParagraphContent[] {
  const wrap = (children: Hyperlink["children"]) => parseHyperlink(element, children, context.rels);
  const wrapInside = (item: ParagraphContent): ParagraphContent => {
    if (!isTrackedChange(item)) return item;
    // Changes within the change are entered in turn, down to the innermost. The other items go
    // into a link, and a link already among them gives up its children, so that no link ends up
    // inside another.
    const content = groupBy(item.content, isTrackedChange).flatMap(([isChange, some]) =>
      isChange ? some.map(wrapInside) : wrap(some.flatMap(linkChildren)),
    );
    return { ...item, content: content.filter(isChangeable) };
  };
  return wrapItems(parseHeldItems(element, context), isLinkChild, wrap).map(wrapInside);
}

function parseControlItems(element: XmlElement, context: ReadingContext): ParagraphContent[] {
  const content = findChild(element, "sdtContent");
  // A control without `sdtContent` leaves nothing, whereas one whose `sdtContent` is empty gives
  // an empty control.
  if (!content) return [];
  const properties = parseSdtProperties(findChild(element, "sdtPr"));
  // A control inside this one has already been replaced by its content, so that content gets the
  // outer control's properties. With `a`, a comment marker and an inner control around `b`, the
  // result is control[a], marker, control[b].
  return wrapItems(parseHeldItems(content, context), isChangeable, (held) => ({
    type: "inlineSdt",
    properties,
    content: held,
  }));
}

function parseChangeItems(
  type: TrackedChange["type"],
  element: XmlElement,
  context: ReadingContext,
): ParagraphContent[] {
  // Read once and shared: if the change is split around something it cannot hold, the parts carry
  // the same `info`.
  const info = parseTrackedChangeInfo(element);
  return wrapItems(parseHeldItems(element, context), isChangeable, (content) => ({
    type,
    info,
    content,
  }));
}

/** A simple field that holds more than runs is read like one that is written with field characters. */
function parseFieldItems(element: XmlElement, context: ReadingContext): ParagraphContent[] {
  const items = parseHeldItems(element, context);
  const field = parseSimpleField(element, items.filter(isRun));
  // With a marker or a link among the items, the field is spelled out as runs around all of them,
  // and `assembleFields` decides later whether they make a field. With runs alone, the simple
  // field stays as it is.
  return items.every(isRun) ? [field] : fieldRuns(field, items);
}

const parseEquation = (display: MathEquation["display"], element: XmlElement): MathEquation =>
  definedFields<MathEquation>({
    type: "mathEquation",
    display,
    ommlXml: serializeElement(element),
    plainText: getTextContent(element) || undefined,
  });

/** The content of an element whose record has no place for fields and controls: their runs instead. */
const parseHeldItems = (container: XmlElement, context: ReadingContext): ParagraphContent[] =>
  parseParagraphContents(container, context).flatMap<ParagraphContent>((item) => {
    // Inside a change these runs stay loose: a deleted date field comes out as begin, code,
    // separate, result and end.
    if (item.type === "simpleField") return fieldRuns(item, item.content);
    return item.type === "inlineSdt" ? item.content : item;
  });

/**
 * Wraps what a wrapper can hold. Whatever it cannot hold stands between two wrappers, so that
 * nothing is lost and the order stays.
 */
function wrapItems<Held extends ParagraphContent>(
  items: readonly ParagraphContent[],
  canHold: (item: ParagraphContent) => item is Held,
  wrap: (held: readonly Held[]) => ParagraphContent,
): ParagraphContent[] {
  // An element that holds nothing still gives one empty wrapper, so an empty link survives. One
  // that holds nothing but unfitting items gives just those items and no wrapper.
  if (items.length === 0) return [wrap([])];
  const wrapped: ParagraphContent[] = [];
  let held: Held[] = [];
  // Starts a new array instead of emptying the old one, because the wrapper just made may hold on
  // to the array it was given.
  const closeWrapper = () => {
    if (held.length > 0) wrapped.push(wrap(held));
    held = [];
  };
  for (const item of items) {
    if (canHold(item)) {
      held.push(item);
    } else {
      closeWrapper();
      wrapped.push(item);
    }
  }
  // Without this last call, the items after the last unfitting one would be lost.
  closeWrapper();
  return wrapped;
}

const linkChildren = (item: ParagraphContent): readonly LinkChild[] =>
  item.type === "hyperlink" ? item.children : [item].filter(isLinkChild);
