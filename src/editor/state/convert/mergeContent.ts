import type { Node } from "prosemirror-model";
import { findBeside } from "../../../model/findBeside";
import { formattingEquals } from "../../../model/formattingEquals";
import { flattenContent, type Inline, type ParentRecord } from "../../../model/inlines";
import { updateRecord } from "../../../model/updateRecord";
import { schema } from "../../schema/schema";
import { type CommentedInline, fitCommentRanges } from "./commentRanges";
import {
  compareContent,
  type EditedParagraph,
  matchNodes,
  type NodeSlice,
  type SourceInline,
} from "./compareContent";
import { commentIdOf, inlineNodesOf, isWriting } from "./inlineNodes";
import { controlContentOf, inlinesOfNode, joinLinks } from "./nodesToInline";
import { marksToTextFormatting } from "./textMarks";
import { settleWithText } from "./unseenChanges";
import { updateInline } from "./updateInline";

type MergedSlice = NodeSlice &
  Readonly<{
    /** Where it stood in the old text. */
    start?: number | undefined;
    /** What has become of the inline in which it stood. */
    inline: Inline | undefined;
  }>;

/**
 * The content that each of the paragraphs now has. Of `source`, which the nodes `before` showed, all
 * that the author did not touch is in it, also that which the editing document has no place for.
 */
export function mergeContent(
  source: readonly SourceInline[],
  before: readonly Node[],
  paragraphs: readonly EditedParagraph[],
): CommentedInline[][] {
  const slices = compareContent(source, before, paragraphs).map(
    (slice): MergedSlice => ({ ...slice, start: slice.old?.from, inline: updateOld(slice) }),
  );
  const texts = findFirstTexts(slices);
  const unseenBeside = findUnseen(settleWithText(source, slices), slices, texts);
  // For their comments the source has ranges already.
  const known = new Set([undefined, ...before.map(commentIdOf)]);
  return paragraphs.map((paragraph, index) => {
    const inlines = slices.flatMap((slice, at): readonly CommentedInline[] => {
      if (slice.paragraph !== paragraph) return [];
      const { node, old, inline } = slice;
      const seen = inline
        ? [withRunOfText(inline, node, texts.get(old?.inline.run))]
        : newInlines(slices, at, source);
      const commentId = commentIdOf(node);
      const { ahead, behind } = unseenBeside(slice);
      const comment = known.has(commentId)
        ? ({ shown: isWriting(node) ? (commentId ?? "none") : "object" } as const)
        : { commentId };
      return [...ahead, ...seen.map((one) => ({ ...one, ...comment })), ...behind];
    });
    const all = index === 0 ? [...unseenBeside().behind, ...inlines] : inlines;
    return joinLinks(fitCommentRanges(all));
  });
}

function updateOld({ node, paragraph, old }: NodeSlice): Inline | undefined {
  const updated = old && updateInline(old.inline, old, node, paragraph);
  if (!updated || updated.run || updated.item.type !== "inlineSdt") return updated;
  // A content control holds content of its own, which may have been edited in the same way.
  const before = inlineNodesOf(old.node);
  const source = matchNodes(flattenContent(updated.item.content), before, old.inherited);
  const [inlines = []] = mergeContent(source, before, [
    { ...paragraph, nodes: inlineNodesOf(node) },
  ]);
  const content = controlContentOf(inlines);
  return { ...updated, item: updateRecord(updated.item, { content }) };
}

/** What the first text of each run, link and tracked change has become. */
type FirstTexts = ReadonlyMap<ParentRecord | undefined, Inline>;

function findFirstTexts(slices: readonly MergedSlice[]): FirstTexts {
  const texts = new Map<ParentRecord | undefined, Inline>();
  for (const { old, inline } of slices.toReversed()) {
    if (inline?.item.type !== "text") continue;
    const { run, link, changes } = old?.inline ?? {};
    texts.set(run, inline).set(link, inline).set(changes?.at(-1), inline);
  }
  texts.delete(undefined);
  return texts;
}

/**
 * Breaks and the like show no formatting of their own, so they go with the text of their run. So does a tab, unless
 * it looks different now.
 */
function withRunOfText(inline: Inline, node: Node, text: Inline | undefined): Inline {
  if (!inline.run || !text?.run || node.isText) return inline;
  const isTab = node.type === schema.nodes.tab;
  const isOther = isTab && !formattingEquals(inline.run.formatting, text.run.formatting);
  return isOther ? inline : { ...inline, run: text.run };
}

/** Finds for each slice what stands beside it in the paragraph but not in its text. */
function findUnseen(
  source: readonly SourceInline[],
  slices: readonly MergedSlice[],
  texts: FirstTexts,
) {
  const edges = new Set(slices.flatMap(({ start, old }) => [start, old?.to]));
  const hadText = source.some(({ length }) => length > 0);
  let start = 0;
  const unseen = source.flatMap(({ inline, length }) => {
    start += length;
    // Part of the text for the reader, and so deleted with the text around it.
    const isDeleted = inline.item.type === "break" && hadText && !edges.has(start);
    if (length > 0 || isDeleted) return [];
    const { link, run } = texts.get(inline.run ?? inline.link) ?? inline;
    // A field's own characters are settled with the text around them.
    const { changes } = texts.get(inline.run) ?? texts.get(inline.changes?.at(-1)) ?? inline;
    return inline.run
      ? { ...inline, start, link, changes, run: run ?? inline.run }
      : { ...inline, start, link };
  });
  return findBeside(slices, unseen, ({ start, item }, before, after) => {
    const [isBehindText, isBeforeText] = [before?.old?.to === start, after?.start === start];
    // Text written at the edge of a comment does not belong to it.
    return !isBeforeText || (isBehindText && item.type !== "commentRangeStart");
  });
}

/**
 * What the author has written or pasted. New text belongs in the run, link and change in whose midst or
 * beside which it was written, else in a run that looks the same, so that also what no mark shows, such as
 * the language, goes on.
 */
function newInlines(
  slices: readonly MergedSlice[],
  index: number,
  source: readonly SourceInline[],
): Inline[] {
  const { node, from, to, paragraph } = slices[index]!;
  if (!isWriting(node)) return inlinesOfNode(node, paragraph);
  const neighbour = [slices[index - 1], slices[index + 1]].find(
    (one) => one?.node === node,
  )?.inline;
  const { run, link, changes } = neighbour ?? { run: findRunAlike(node, paragraph, source) };
  return inlinesOfNode(node.cut(from, to), paragraph).map((inline) =>
    inline.run && run ? { ...inline, run, ...(neighbour && { link, changes }) } : inline,
  );
}

function findRunAlike(node: Node, { inherited }: EditedParagraph, source: readonly SourceInline[]) {
  const look = marksToTextFormatting(node.marks);
  const alike = source.find(
    ({ node: old }) =>
      old && isWriting(old) && formattingEquals(marksToTextFormatting(old.marks), look),
  );
  const run = alike?.inline.run;
  return run && formattingEquals(alike.inherited, inherited)
    ? updateRecord(run, { content: [], propertyChanges: undefined })
    : undefined;
}
