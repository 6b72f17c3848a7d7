/*
 * Converts the inline nodes of an editor paragraph into strands, pieces of model content that
 * carry the link, tracked change and comment around them. The node's type decides the content and
 * its marks the surroundings, which start out as empty records. Neighbours with the same link
 * target are then made to share one link object. A content control sends its own children down the
 * same path, but puts them together at once and drops the changes.
 */
import type { Mark, Node } from "prosemirror-model";
import { definedFields } from "../../model/definedFields";
import type { TextFormatting, TrackedChangeInfo } from "../../model/formatting";
import type {
  ComplexField,
  Hyperlink,
  InlineSdt,
  MathEquation,
  ParagraphContent,
  Run,
  RunContent,
  SdtProperties,
  SimpleField,
  TrackedChange,
} from "../../model/paragraph";
import { markAttrs } from "../schema/markAttrs";
import { fieldAttrs, mathAttrs, sdtAttrs } from "../schema/nodeAttrs";
import { schema } from "../schema/schema";
import { setFields } from "../schema/setFields";
import {
  buildDocumentTrackedChangeCounts,
  isMove,
  NO_CHANGES,
  type TrackedChangeCounts,
} from "./conversion";
import { commentIdOf, inlineNodesOf, noteMarkOf } from "./inlineNodes";
import { NO_BREAK_HYPHEN, SOFT_HYPHEN } from "./inlineToNodes";
import { createImageRun, createShapeRun } from "./nodeToDrawing";
import { formattingOfMarks } from "./runFormatting";
import { putTogether, type Strand, takeApart } from "./strands";

const { nodes, marks: markTypes } = schema;

/** The content of a paragraph that was made in the editor. */
export const extractParagraphContent = (
  paragraph: Node,
  counts = buildDocumentTrackedChangeCounts(paragraph),
  inherited?: TextFormatting,
): Strand[] =>
  joinLinks(inlineNodesOf(paragraph).flatMap((node) => strandsOfNode(node, counts, inherited)));

/** What a node says by itself. `inherited` is what the paragraph gives its runs. */
export function strandsOfNode(
  node: Node,
  counts: TrackedChangeCounts,
  inherited?: TextFormatting,
): Strand[] {
  const item = itemOf(node, inherited);
  if (!item) return [];
  // Only runs can stand in links and changes, and a note's number is no part of a link.
  const link = item.type === "run" && !noteMarkOf(node) ? linkOf(node) : undefined;
  const change = item.type === "run" ? changeOf(node, counts) : undefined;
  // Unlike a link or a change, a comment is kept for items of every kind.
  const commentId = commentIdOf(node);
  return takeApart([item], definedFields({ link, change })).map((strand) => ({
    ...strand,
    isNew: true,
    ...(commentId !== undefined && { commentId }),
  }));
}

function itemOf(node: Node, inherited: TextFormatting | undefined): ParagraphContent | undefined {
  const note = noteMarkOf(node);
  // The mark goes before the node's type: text that carries it becomes a reference, and the number
  // it shows is not written as text.
  if (note) return createNoteRun(node, note);
  switch (node.type) {
    case nodes.text:
      return createRunFromText(node.text ?? "", node.marks, inherited);
    case nodes.hardBreak:
      return { type: "run", content: [{ type: "break", breakType: "textWrapping" }] };
    case nodes.tab:
      return { type: "run", content: [{ type: "tab" }] };
    case nodes.image:
      return createImageRun(node);
    case nodes.shape:
      return createShapeRun(node);
    case nodes.field:
      return createFieldFromNode(node);
    case nodes.sdt:
      return createInlineSdtFromNode(node);
    case nodes.math:
      return createMathFromNode(node);
    default:
      return undefined;
  }
}

function createNoteRun(node: Node, note: Mark): Run {
  const { id, noteType } = markAttrs<"footnoteRef">(note);
  const type = noteType === "endnote" ? "endnoteRef" : "footnoteRef";
  // The mark holds the id as text: "3" becomes 3, and what does not parse becomes 0.
  const run: Run = { type: "run", content: [{ type, id: Number.parseInt(id, 10) || 0 }] };
  // One that was cut and pasted keeps its place above the line.
  const isRaised = markTypes.superscript.isInSet(node.marks);
  return isRaised ? { ...run, formatting: { vertAlign: "superscript" } } : run;
}

/**
 * One text node stays one run, however many parts it has: "a", a soft hyphen and "b" become three
 * parts that share the formatting. The empty pieces that `split` leaves beside a hyphen at either
 * end are dropped.
 */
const createRunFromText = (text: string, marks: readonly Mark[], inherited?: TextFormatting): Run =>
  definedFields<Run>({
    type: "run",
    content: text.split(HYPHENS).flatMap((piece) => textPart(piece) ?? []),
    formatting: formattingOfMarks(marks, inherited),
  });

/**
 * The group makes `split` return the hyphens as well; without it they would vanish from the text.
 */
const HYPHENS = new RegExp(`([${NO_BREAK_HYPHEN}${SOFT_HYPHEN}])`);

function textPart(text: string): RunContent | undefined {
  if (text === NO_BREAK_HYPHEN) return { type: "noBreakHyphen" };
  if (text === SOFT_HYPHEN) return { type: "softHyphen" };
  return text ? { type: "text", text } : undefined;
}

function createFieldFromNode(node: Node): SimpleField | ComplexField {
  const { fieldType, instruction, displayText, fieldKind, fldLock, dirty } = fieldAttrs(node);
  const result = [createRunFromText(displayText || emptyResult(fieldType), node.marks)];
  // A flag that is false is left out, not written as false.
  const flags = definedFields({ fldLock: fldLock || undefined, dirty: dirty || undefined });
  return fieldKind === "complex"
    ? { type: "complexField", instruction, fieldType, fieldCode: [], fieldResult: result, ...flags }
    : { type: "simpleField", instruction, fieldType, content: result, ...flags };
}

/**
 * Keeps the result from being empty, since `textPart` drops an empty string and the run would have
 * no content.
 */
const emptyResult = (fieldType: string) =>
  fieldType === "PAGE" || fieldType === "NUMPAGES" ? "1" : " ";

/**
 * `listItems` is stored as JSON text, so it is taken out of the attributes and parsed apart from
 * them. The children need no change counts, because `controlContentOf` removes their changes
 * anyway.
 */
function createInlineSdtFromNode(node: Node): InlineSdt {
  const { listItems, ...attrs } = sdtAttrs(node);
  const inner = inlineNodesOf(node).flatMap((child) => strandsOfNode(child, NO_CHANGES));
  return {
    type: "inlineSdt",
    properties: { ...setFields(attrs), sdtType: attrs.sdtType, ...parseListItems(listItems) },
    content: controlContentOf(joinLinks(inner)),
  };
}

/**
 * Null, an empty string or broken JSON leaves the field out, and the rest of the control is still
 * converted.
 */
function parseListItems(json: string | null): Pick<SdtProperties, "listItems"> {
  if (!json) return {};
  try {
    return { listItems: JSON.parse(json) };
  } catch {
    return {};
  }
}

/** A content control holds runs and links only: of changes and fields it keeps the runs. */
export const controlContentOf = (strands: readonly Strand[]): InlineSdt["content"] =>
  putTogether(strands.map(({ change, ...strand }) => strand)).flatMap((item) => {
    if (item.type === "run" || item.type === "hyperlink") return item;
    if (item.type === "simpleField") return item.content;
    // An equation or a nested control gives nothing here.
    return item.type === "complexField" ? item.fieldResult : [];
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
  // "#intro" becomes the anchor "intro" and carries no relationship id; any other target keeps its
  // `href`.
  const target = href.startsWith("#") ? { anchor: href.slice(1) } : { href, rId: rId || undefined };
  return definedFields<Hyperlink>({
    type: "hyperlink",
    ...target,
    tooltip: tooltip || undefined,
    children: [],
  });
}

/** Lets a new link continue the one before it when both have the same target. */
export function joinLinks(strands: readonly Strand[]): Strand[] {
  // Strands belong to one link when they hold the same object. For the targets x, x, y the second
  // strand takes over the first one's object and the third starts anew. A strand without a link
  // clears `previous`, so links on both sides of plain text stay apart.
  let previous: Hyperlink | undefined;
  return strands.map((strand) => {
    const { link } = strand;
    // A link that already has children keeps its own object, though a new link after it may still
    // join it.
    const continues = link?.children.length === 0 && previous && isSameTarget(link, previous);
    if (!continues) previous = link;
    return continues ? { ...strand, link: previous } : strand;
  });
}

/**
 * The tooltip is not compared, so the earlier link's wins. An empty anchor, from a bare "#", joins
 * nothing, not even its like.
 */
const isSameTarget = (a: Hyperlink, b: Hyperlink) =>
  a.href === b.href && a.anchor === b.anchor && a.anchor !== "";

/** The tracked change around a node, still empty. */
export function changeOf(node: Node, counts: TrackedChangeCounts): TrackedChange | undefined {
  const insertion = revisionOf(markTypes.insertion.isInSet(node.marks));
  const deletion = revisionOf(markTypes.deletion.isInSet(node.marks));
  // Deletion goes first: text that was inserted and then deleted is a deletion that remembers its
  // insertion.
  if (deletion) {
    const type = isMove(counts, deletion.id) ? "moveFrom" : "deletion";
    return { type, info: deletion, content: [], ...(insertion && { insertion }) };
  }
  if (!insertion) return undefined;
  const type = isMove(counts, insertion.id) ? "moveTo" : "insertion";
  return { type, info: insertion, content: [] };
}

function revisionOf(mark: Mark | undefined): TrackedChangeInfo | undefined {
  if (!mark) return undefined;
  const { revisionId, author, date } = markAttrs<"insertion" | "deletion">(mark);
  // An empty author becomes "Unknown", while an empty date is left out.
  return { id: revisionId, author: author || "Unknown", ...(date && { date }) };
}
