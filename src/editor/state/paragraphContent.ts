/*
 * Reads a paragraph's inline nodes one by one and describes each as strands of model content with
 * its link, tracked change and comment. Links and changes are made empty from the node's marks,
 * and a last pass lets neighbouring links with one target share an object. Content controls run
 * through the same steps for their children and are reduced to runs and links.
 */
import type { Mark, Node } from "prosemirror-model";
import { definedFields } from "../../model/definedFields";
import type { TextFormatting, TrackedChangeInfo } from "../../model/formatting";
import type {
  Hyperlink,
  InlineSdt,
  ParagraphContent,
  Run,
  TrackedChange,
} from "../../model/paragraph";
import { markAttrs } from "../schema/markAttrs";
import { schema } from "../schema/schema";
import { createBreakRun, createRunFromText, createTabRun } from "./createRuns";
import { commentIdOf, inlineNodesOf, noteMarkOf } from "./inlineNodes";
import {
  createFieldFromNode,
  createImageRun,
  createMathFromNode,
  createShapeRun,
  sdtPropertiesOf,
} from "./inlineObjects";
import { putTogether, type Strand, takeApart } from "./strands";
import {
  buildDocumentTrackedChangeCounts,
  isMove,
  NO_CHANGES,
  type TrackedChangeCounts,
} from "./trackedChangeCounts";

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
  const commentId = commentIdOf(node);
  return takeApart([item], definedFields({ link, change })).map((strand) => ({
    ...strand,
    isNew: true,
    ...(commentId !== undefined && { commentId }),
  }));
}

function itemOf(node: Node, inherited: TextFormatting | undefined): ParagraphContent | undefined {
  const note = noteMarkOf(node);
  // Must come before the switch, or the number shown for a note would be written out as ordinary
  // text.
  if (note) {
    const { id, noteType } = markAttrs<"footnoteRef">(note);
    const type = noteType === "endnote" ? "endnoteRef" : "footnoteRef";
    // Text that does not start with a number gives NaN, which turns into id 0.
    const run: Run = { type: "run", content: [{ type, id: Number.parseInt(id, 10) || 0 }] };
    // One that was cut and pasted keeps its place above the line.
    const isRaised = markTypes.superscript.isInSet(node.marks);
    return isRaised ? { ...run, formatting: { vertAlign: "superscript" } } : run;
  }
  switch (node.type) {
    case nodes.text:
      return createRunFromText(node.text ?? "", node.marks, inherited);
    case nodes.hardBreak:
      return createBreakRun();
    case nodes.tab:
      return createTabRun();
    case nodes.image:
      return createImageRun(node);
    case nodes.shape:
      return createShapeRun(node);
    case nodes.field:
      // The field's own marks are passed along, but not what the paragraph gives its runs.
      return createFieldFromNode(node, node.marks);
    case nodes.sdt:
      return createInlineSdtFromNode(node);
    case nodes.math:
      return createMathFromNode(node);
    // Nodes of other types leave no strand behind.
    default:
      return undefined;
  }
}

/**
 * The links are joined before `controlContentOf` puts the strands together, so a link spread over
 * several children can come out as one. Changes are dropped there, hence no counts.
 */
export const createInlineSdtFromNode = (node: Node): InlineSdt => ({
  type: "inlineSdt",
  properties: sdtPropertiesOf(node),
  content: controlContentOf(
    joinLinks(inlineNodesOf(node).flatMap((child) => strandsOfNode(child, NO_CHANGES))),
  ),
});

/** A content control holds runs and links only: of changes and fields it keeps the runs. */
export const controlContentOf = (strands: readonly Strand[]): InlineSdt["content"] =>
  putTogether(strands.map(({ change, ...strand }) => strand)).flatMap((item) => {
    if (item.type === "run" || item.type === "hyperlink") return item;
    if (item.type === "simpleField") return item.content;
    // A complex field is replaced by the runs of its result; its instruction is not kept.
    // Equations and nested controls give nothing.
    return item.type === "complexField" ? item.fieldResult : [];
  });

export const linkOf = (node: Node) => {
  const mark = markTypes.hyperlink.isInSet(node.marks);
  return mark && createHyperlink(mark);
};

/**
 * The empty `children` matter beyond the start value: `joinLinks` takes them as the sign of a new
 * link.
 */
export function createHyperlink(mark: Mark): Hyperlink {
  const { href, tooltip, rId } = markAttrs<"hyperlink">(mark);
  // A target within the document, such as "#part2", is stored as the anchor "part2" without its
  // "#" and without `rId`.
  const target = href.startsWith("#") ? { anchor: href.slice(1) } : { href, rId: rId || undefined };
  return definedFields<Hyperlink>({
    type: "hyperlink",
    ...target,
    tooltip: tooltip || undefined,
    children: [],
  });
}

/**
 * A node can carry both marks. The deletion then sets the type and the insertion goes along inside
 * it, so neither author is lost. An id that counts as a move gives "moveFrom" for a deletion and
 * "moveTo" for an insertion.
 */
export function changeOf(node: Node, counts: TrackedChangeCounts): TrackedChange | undefined {
  const insertion = revisionOf(markTypes.insertion.isInSet(node.marks));
  const deletion = revisionOf(markTypes.deletion.isInSet(node.marks));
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
  // The author always has a value, if only "Unknown"; the date is there only when the mark has
  // one.
  return { id: revisionId, author: author || "Unknown", ...(date && { date }) };
}

/** Lets a new link continue the one before it when both have the same target. */
export function joinLinks(strands: readonly Strand[]): Strand[] {
  // Holds the link of the strand just before, or undefined after plain text, so only direct
  // neighbours can join.
  let previous: Hyperlink | undefined;
  return strands.map((strand) => {
    const { link } = strand;
    const continues = link?.children.length === 0 && previous && isSameTarget(link, previous);
    // When a link continues, `previous` stays the first object, and a run of three or more equal
    // links ends up sharing it.
    if (!continues) previous = link;
    return continues ? { ...strand, link: previous } : strand;
  });
}

/**
 * Two outside links both have an undefined anchor, so their `href` decides. Two bare "#" links
 * have the anchor "" and stay separate.
 */
const isSameTarget = (a: Hyperlink, b: Hyperlink) =>
  a.href === b.href && a.anchor === b.anchor && a.anchor !== "";
