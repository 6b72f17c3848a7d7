/*
 * Turns the inline nodes of a paragraph or content control into a flat list, in which each item
 * carries the link and tracked changes around it instead of being nested in them. The node's type
 * decides which record is made, and its marks give formatting, link and changes. Links and changes
 * start out empty; nesting the list later puts the content into them. Content controls go through
 * the same path again for their own children, and their list is nested at once.
 */
import type { Mark, Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import type { TextFormatting } from "../../../model/formatting";
import { flattenContent, type Inline, nestContent } from "../../../model/inlines";
import {
  type ComplexField,
  type Hyperlink,
  type InlineSdt,
  isChangeable,
  type MathEquation,
  type ParagraphContent,
  type Run,
  type RunContent,
  type SdtProperties,
  type SimpleField,
  type TrackedChange,
} from "../../../model/paragraph";
import type { PositionTab } from "../../../model/positionTab";
import { fieldRuns } from "../../../model/read/simpleFields";
import { markAttrs } from "../../schema/base/markAttrs";
import { fieldAttrs, mathAttrs, objectAttrs, sdtAttrs } from "../../schema/base/nodeAttrs";
import { setFields } from "../../schema/base/setFields";
import { noteMarkOf } from "../../schema/marks/noteNumbers";
import { schema } from "../../schema/schema";
import type { Conversion } from "./conversion";
import { splitParts } from "./fieldParts";
import { inlineNodesOf } from "./inlineNodes";
import { NO_BREAK_HYPHEN, SOFT_HYPHEN } from "./inlineToNodes";
import { createImageRun, createShapeRun } from "./nodeToDrawing";
import { followShown, type ShownChanges, shownByMarks } from "./openChanges";
import { formattingOfMarks } from "./runFormatting";

const { nodes, marks: markTypes } = schema;

/** What inline nodes need to know of their paragraph and of the document. */
export type InlineContext = Pick<Conversion, "isMove"> &
  Readonly<{
    /** What the paragraph gives its runs. */
    inherited: TextFormatting | undefined;
  }>;

/** The content of a paragraph or content control that was made in the editor. */
export const extractParagraphContent = (parent: Node, context: InlineContext): Inline[] =>
  joinLinks(inlineNodesOf(parent).flatMap((node) => inlinesOfNode(node, context)));

/** What a node says by itself. */
export function inlinesOfNode(node: Node, context: InlineContext): Inline[] {
  const item = itemOf(node, context);
  // Nodes that have no counterpart in the model add nothing to the list.
  if (!item) return [];
  // Only runs can stand in links and changes, and a note's number is no part of a link.
  const link = item.type === "run" && !noteMarkOf(node) ? linkOf(node) : undefined;
  const changes = item.type === "run" ? changesOf(shownByMarks(node), context) : undefined;
  return flattenContent([item], definedFields({ link, changes }));
}

function itemOf(node: Node, context: InlineContext): ParagraphContent | undefined {
  // Has to come before the switch: the number of a note would otherwise be written as the ordinary
  // text that carries the mark.
  const note = noteMarkOf(node);
  if (note) return createNoteRun(node, note);
  switch (node.type) {
    case nodes.text:
      return createRun(splitText(node.text ?? ""), node.marks, context);
    case nodes.hardBreak:
      return { type: "run", content: [{ type: "break", breakType: "textWrapping" }] };
    case nodes.tab: {
      const position: PositionTab | null = node.attrs.position;
      // A tab that was positioned keeps its own XML, since a plain tab would lose the alignment it
      // describes.
      const tab: RunContent = position ? { type: "rawXml", xml: position.xml } : { type: "tab" };
      return createRun([tab], node.marks, context);
    }
    case nodes.image:
      return createImageRun(node);
    case nodes.shape:
      return createShapeRun(node);
    case nodes.field:
      return createFieldFromNode(node, context);
    case nodes.sdt:
      return createInlineSdtFromNode(node, context);
    case nodes.object:
      return { type: "run", content: [{ type: "rawXml", xml: objectAttrs(node).xml }] };
    case nodes.math:
      return createMathFromNode(node);
    default:
      return undefined;
  }
}

function createNoteRun(node: Node, note: Mark): Run {
  const { id, noteType } = markAttrs<"footnoteRef">(note);
  const type = noteType === "endnote" ? "endnoteRef" : "footnoteRef";
  // The mark holds the id as a string: "3" becomes 3, and one that is no number becomes 0.
  const run: Run = { type: "run", content: [{ type, id: Number.parseInt(id, 10) || 0 }] };
  // One that was cut and pasted keeps its place above the line.
  const isRaised = markTypes.superscript.isInSet(node.marks);
  return isRaised ? { ...run, formatting: { vertAlign: "superscript" } } : run;
}

const createRun = (
  content: readonly RunContent[],
  marks: readonly Mark[],
  { inherited }: InlineContext,
): Run =>
  definedFields<Run>({ type: "run", content, formatting: formattingOfMarks(marks, inherited) });

/**
 * "a", a soft hyphen and "b" in one text become three parts of the same run. Splitting leaves
 * empty pieces at the ends and between neighbouring hyphens; these come back undefined and are
 * dropped by the flatMap.
 */
const splitText = (text: string) => text.split(HYPHENS).flatMap((piece) => textPart(piece) ?? []);

/**
 * The parentheses matter: split keeps what a group captures, so the hyphens stay in the list as
 * pieces of their own. Without them they would vanish from the text.
 */
const HYPHENS = new RegExp(`([${NO_BREAK_HYPHEN}${SOFT_HYPHEN}])`);

function textPart(text: string): RunContent | undefined {
  if (text === NO_BREAK_HYPHEN) return { type: "noBreakHyphen" };
  if (text === SOFT_HYPHEN) return { type: "softHyphen" };
  return text ? { type: "text", text } : undefined;
}

function createFieldFromNode(node: Node, context: InlineContext): SimpleField | ComplexField {
  const { fieldType, instruction, fieldKind, fldLock, dirty } = fieldAttrs(node);
  const result = splitParts(node).map(({ text, marks }) =>
    createRun(splitText(text || emptyResult(fieldType)), marks, context),
  );
  const flags = definedFields({ fldLock: fldLock || undefined, dirty: dirty || undefined });
  // The two kinds differ in where the result goes. A complex field gets no code runs here; its
  // code is held by the instruction alone.
  return fieldKind === "complex"
    ? { type: "complexField", instruction, fieldType, fieldCode: [], fieldResult: result, ...flags }
    : { type: "simpleField", instruction, fieldType, content: result, ...flags };
}

/**
 * An empty page number shows as "1", while the result of another field, such as DATE, is a single
 * space.
 */
const emptyResult = (fieldType: string) =>
  fieldType === "PAGE" || fieldType === "NUMPAGES" ? "1" : " ";

function createInlineSdtFromNode(node: Node, context: InlineContext): InlineSdt {
  // The list items are kept in the node as JSON, so they are taken out of the attributes here and
  // added to the properties only after parsing.
  const { listItems, ...attrs } = sdtAttrs(node);
  return {
    type: "inlineSdt",
    properties: { ...setFields(attrs), sdtType: attrs.sdtType, ...parseListItems(listItems) },
    content: controlContentOf(extractParagraphContent(node, context)),
  };
}

/**
 * Returns an empty object rather than an empty list when nothing usable is there, so that
 * spreading it adds no field. The JSON "[]" does give an empty list.
 */
function parseListItems(json: string | null): Pick<SdtProperties, "listItems"> {
  if (!json) return {};
  try {
    const items: unknown = JSON.parse(json);
    if (!Array.isArray(items)) return {};
    // Pasted ones may be anything.
    const text = (value: unknown) => (typeof value === "string" ? value : "");
    // An entry that is null or lacks a field still yields an item, with empty strings:
    // [{"value":"a"}] gives an empty display text and the value "a". The number of items stays the
    // same.
    return {
      listItems: items.map((item) => ({
        displayText: text(item?.displayText),
        value: text(item?.value),
      })),
    };
  } catch {
    return {};
  }
}

/**
 * A content control holds runs, links and changes only: of inner controls it keeps these, and fields are written with
 * field characters.
 */
export const controlContentOf = (inlines: readonly Inline[]): InlineSdt["content"] =>
  nestContent(inlines).flatMap((item) => {
    if (isChangeable(item)) return item;
    // Unwrapping one level is enough, since the content of a control is itself limited to what a
    // control may hold.
    if (item.type === "inlineSdt") return item.content;
    if (item.type === "simpleField") return fieldRuns(item, item.content);
    // Whatever has matched none of the cases, such as an equation that cannot stand in a change,
    // is left out.
    return item.type === "complexField" ? fieldRuns(item, item.fieldResult) : [];
  });

function createMathFromNode(node: Node): MathEquation {
  const { display, ommlXml, plainText } = mathAttrs(node);
  return definedFields<MathEquation>({
    type: "mathEquation",
    display,
    ommlXml,
    plainText: plainText || undefined,
  });
}

/** The link around a node, still empty. */
export function linkOf(node: Node): Hyperlink | undefined {
  const mark = markTypes.hyperlink.isInSet(node.marks);
  if (!mark) return undefined;
  const { href, tooltip, rId } = markAttrs<"hyperlink">(mark);
  // A target within the document is written as an anchor, without href or relationship: "#intro"
  // gives the anchor "intro". Other targets keep both.
  const target = href.startsWith("#") ? { anchor: href.slice(1) } : { href, rId: rId || undefined };
  return definedFields<Hyperlink>({
    type: "hyperlink",
    ...target,
    tooltip: tooltip || undefined,
    children: [],
  });
}

/** Lets a new link continue the one before it when both have the same target. */
export function joinLinks<Placed extends Inline>(inlines: readonly Placed[]): Placed[] {
  // The last link seen, or undefined after an inline without one, so that two links with plain
  // text between them stay apart. An empty list of children marks a link as new; one that already
  // has children starts afresh. When three neighbouring pieces have the same new target, the
  // second and third get the very link object of the first.
  let previous: Hyperlink | undefined;
  return inlines.map((inline) => {
    const { link } = inline;
    const continues = link?.children.length === 0 && previous && isSameTarget(link, previous);
    if (!continues) previous = link;
    return continues ? { ...inline, link: previous } : inline;
  });
}

/**
 * Links to anchors have no href, so both fields are compared. Links with an empty anchor name no
 * place and are not joined.
 */
const isSameTarget = (a: Hyperlink, b: Hyperlink) =>
  a.href === b.href && a.anchor === b.anchor && a.anchor !== "";

/** The tracked changes around an inline: those in which it was read, if they are open, and new ones, still empty. */
export function changesOf(
  shown: ShownChanges,
  { isMove }: Pick<Conversion, "isMove">,
  asRead: readonly TrackedChange[] = [],
): readonly TrackedChange[] | undefined {
  // The callback makes only the changes that have to be created. One whose id belongs to a move
  // becomes moveTo or moveFrom, according to whether the text came or went.
  const changes = followShown(asRead, shown, (kind, info) => {
    const move = kind === "insertion" ? "moveTo" : "moveFrom";
    return { type: isMove(info.id) ? move : kind, info, content: [] };
  });
  // Undefined instead of an empty list, so that inlinesOfNode can leave the field out.
  return changes.length > 0 ? changes : undefined;
}
