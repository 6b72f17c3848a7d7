/*
 * Takes the character formatting off the selected text and puts back the marks that each
 * paragraph's style asks for. All ranges are changed in one transaction, while a cursor only
 * changes the look of the next typed text.
 */
import type { MarkType } from "prosemirror-model";
import { changeText } from "../base/changeBlocks";
import type { EditorSchema, MarkName } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { paragraphAttrs } from "../base/nodeAttrs";
import { cursorParagraphAttrs } from "../base/selectedParagraphs";
import { formatNextText } from "./markCommands";
import { marksOfStyle } from "./styleMarks";

/** Gives the selected text or, at a cursor, what is typed next the look of its paragraph's style. */
export const clearFormatting: EditorCommand = (state, dispatch) => {
  // Without dispatch the caller only asks whether the command can run.
  if (!dispatch) return true;
  const { tr, selection } = state;
  if (selection.empty) {
    const { styleId = null } = cursorParagraphAttrs(state) ?? {};
    dispatch(formatNextText(tr, marksOfStyle(state, styleId)));
    return true;
  }
  const types = formattingMarks(state.schema);
  for (const { $from, $to } of selection.ranges) {
    changeText(tr, $from.pos, $to.pos, (part, from, to) => {
      for (const type of types) part.removeMark(from, to, type);
      // Comes after the removal, which would take the style's marks off again. Marks do not move
      // positions, so from and to still hold.
      part.doc.nodesBetween(from, to, (node, pos) => {
        if (node.type.name !== "paragraph") return true;
        // Cuts the range to the paragraph's inside: one at 10 with size 7 holds 11 to 16, so a
        // range from 13 to 40 becomes 13 to 16.
        const [start, end] = [Math.max(from, pos + 1), Math.min(to, pos + node.nodeSize - 1)];
        for (const mark of marksOfStyle(state, paragraphAttrs(node).styleId)) {
          part.addMark(start, end, mark);
        }
        return false;
      });
    });
  }
  dispatch(tr.scrollIntoView());
  return true;
};

/**
 * A mark type added to the schema counts as formatting unless CONTENT_MARKS names it.
 */
const formattingMarks = ({ marks }: EditorSchema): MarkType[] =>
  Object.values(marks).filter(({ name }) => !CONTENT_MARKS.has(name));

/** These say what the text is, not how it looks. */
const CONTENT_MARKS: ReadonlySet<string> = new Set<MarkName>([
  "footnoteRef",
  "insertion",
  "deletion",
  "comment",
]);
