import { Mark, type Node } from "prosemirror-model";
import type { TextFormatting } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import type { Inline } from "../../../model/inlines";
import type { ParagraphContent, Run } from "../../../model/paragraph";
import { updateRecord } from "../../../model/updateRecord";
import { schema } from "../../schema/schema";
import type { Conversion } from "./conversion";
import { followChanges } from "./followChanges";
import { changesOf, type InlineContext, linkOf } from "./nodesToInline";
import { createImage } from "./nodeToDrawing";
import { shownByEnd, shownByMarks } from "./openChanges";
import { updateRunFormatting } from "./runFormatting";
import { mergeTextFormatting } from "./styleResolver";

/** What a paragraph now gives its runs, and what these need to know of the document. */
export type ParagraphContext = InlineContext & Pick<Conversion, "resolver">;

/** The node that showed an inline at first, and what the paragraph gave its runs then. */
export type ShownAs = Readonly<{ node: Node; inherited: TextFormatting | undefined }>;

/** The inline with what the author changed on its node since. */
export function updateInline(
  inline: Inline,
  before: ShownAs,
  after: Node,
  context: ParagraphContext,
): Inline {
  const isRestyled = !formattingEquals(before.inherited, context.inherited);
  const hasLook = after.isText || after.type === schema.nodes.tab;
  const isShownAlike = hasLook
    ? Mark.sameSet(before.node.marks, after.marks)
    : before.node === after;
  if (isShownAlike && !isRestyled) return inline;

  const updateRun = (run: Run): Run => {
    const style = context.resolver?.getRunStyleOwnProperties(run.formatting?.styleId);
    const formatting = updateRunFormatting(run.formatting, {
      before: before.node.marks,
      after: after.marks,
      inherited: mergeTextFormatting(context.inherited, style),
      isRestyled,
    });
    return formatting === run.formatting ? run : updateRecord(run, { formatting, content: [] });
  };
  if (after.type === schema.nodes.pageBreak) {
    const changes = changesOf(shownByEnd(after.attrs.markChange), context, inline.changes);
    return { ...inline, changes };
  }
  // Only runs can stand in links and changes.
  if (!inline.run) return { ...inline, item: updateField(inline.item, updateRun) };

  const { hyperlink } = schema.marks;
  const [oldLink, link] = [before.node, after].map(({ marks }) => hyperlink.isInSet(marks));
  const isSameLink = oldLink && link ? oldLink.eq(link) : oldLink === link;
  const place = {
    link: isSameLink ? inline.link : linkOf(after),
    changes: changesOf(shownByMarks(after), context, inline.changes),
  };
  if (hasLook) return { ...inline, ...place, run: updateRun(inline.run) };
  if (inline.item.type !== "drawing") return { ...inline, ...place };
  const { image } = inline.item;
  const changed = followChanges(image, createImage(before.node), createImage(after)) ?? image;
  return { ...inline, ...place, item: updateRecord(inline.item, { image: changed }) };
}

/** The marks of a field's node are those of its result, which gets a run if it has none. */
function updateField(item: ParagraphContent, updateRun: (run: Run) => Run): ParagraphContent {
  const updateAll = (runs: readonly Run[]) => {
    if (runs.length > 0) {
      return runs.map((run) => updateRecord(run, { formatting: updateRun(run).formatting }));
    }
    const run = updateRun({ type: "run", content: [] });
    return run.formatting ? [run] : runs;
  };
  if (item.type === "simpleField") return updateRecord(item, { content: updateAll(item.content) });
  if (item.type !== "complexField") return item;
  return updateRecord(item, { fieldResult: updateAll(item.fieldResult) });
}
