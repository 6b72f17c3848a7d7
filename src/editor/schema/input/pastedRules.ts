import { Fragment, Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import type { ParagraphFormatting } from "../../../model/formatting";
import { attrsOfStyle } from "../base/paragraphStyles";

/** As word processors draw it; sizes in eighths of a point. */
const LINE: ParagraphFormatting["borders"] = {
  bottom: { style: "single", size: 6, space: 1, color: { auto: true } },
};

/** Files have no rules across the page: an empty paragraph with a line stands for each. */
export function withLinesForRules(slice: Slice, { state }: EditorView): Slice {
  const { horizontalRule, paragraph } = state.schema.nodes;
  const blocks = slice.content.content.map((node) =>
    node.type === horizontalRule && paragraph
      ? paragraph.create({ ...attrsOfStyle(state), borders: LINE })
      : node,
  );
  return new Slice(Fragment.from(blocks), slice.openStart, slice.openEnd);
}
