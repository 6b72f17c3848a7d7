/*
 * Extends ProseMirror's splitBlock so that the paragraph begun by Enter goes on like the one
 * before it. After the split, startParagraph finds both halves around the cursor, fills the gaps
 * in the second from the first, adds the font of the marks in use and drops the borders. The marks
 * are then stored for the next typed text.
 */
import { splitBlock } from "prosemirror-commands";
import type { Mark } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import type { TextFormatting } from "../../model/formatting";
import { amendCommand } from "./amendCommand";
import { markAttrs } from "./markAttrs";
import { type ParagraphAttrs, paragraphAttrs } from "./nodeAttrs";
import { paragraphDepth, settleHalves } from "./splitParagraph";
import { startingMarks } from "./startingMarks";

/** Enter: the new paragraph continues the style and font of the text, but no borders. */
export const splitBlockClearBorders = amendCommand(splitBlock, startParagraph);

/**
 * What a new paragraph takes over where it has nothing of its own. Alignment and indents are among
 * it: mostly they come from the style, which the new paragraph has too.
 */
const INHERITED_PARA_ATTRS = [
  "defaultTextFormatting",
  "styleId",
  "lineSpacing",
  "lineSpacingRule",
  "spaceAfter",
  "spaceBefore",
  "contextualSpacing",
  "alignment",
  "indentLeft",
  "indentRight",
  "indentFirstLine",
] as const satisfies readonly (keyof ParagraphAttrs)[];

function startParagraph(tr: Transaction, before: EditorState): Transaction {
  const { $from } = tr.selection;
  const depth = paragraphDepth($from);
  // The selection is in the second half by now, so the place before its paragraph lies between the
  // halves. Outside a paragraph this is 0, which has no node before it, and the split stays as it
  // is.
  const between = depth > 0 ? $from.before(depth) : 0;
  const source = tr.doc.resolve(between).nodeBefore;
  if (!source) return tr;

  const own = paragraphAttrs($from.node(depth));
  const attrs: Partial<ParagraphAttrs> = Object.fromEntries(
    INHERITED_PARA_ATTRS.map((name) => [name, own[name] ?? paragraphAttrs(source)[name]]),
  );
  // hangingIndent is false rather than null when unset, so ?? could not tell that it is missing.
  // It is taken from the same paragraph as the first-line indent it belongs to.
  const { hangingIndent } = own.indentFirstLine === null ? paragraphAttrs(source) : own;
  const marks = startingMarks(before);
  const defaultTextFormatting = withFontOf(marks ?? [], attrs.defaultTextFormatting ?? null);
  settleHalves(tr, between, { ...attrs, hangingIndent, defaultTextFormatting, borders: null });
  // Comes last because a further step in the transaction would clear the stored marks.
  return tr.setStoredMarks(marks);
}

/**
 * Copies the formatting only where a mark differs: fontSize 22 with a mark of size 24 gives a new
 * object with 24, while equal values return the same object. The attributes of the source
 * paragraph are thus never changed in place.
 */
function withFontOf(marks: readonly Mark[], formatting: TextFormatting | null) {
  let changed = formatting;
  for (const mark of marks) {
    if (mark.type.name === "fontSize") {
      const { size } = markAttrs<"fontSize">(mark);
      if (size !== changed?.fontSize) changed = { ...changed, fontSize: size };
    }
    if (mark.type.name === "fontFamily") {
      const { ascii, hAnsi } = markAttrs<"fontFamily">(mark);
      if (ascii && ascii !== changed?.fontFamily?.ascii) {
        const fontFamily = { ...changed?.fontFamily, ascii, hAnsi: hAnsi ?? undefined };
        changed = { ...changed, fontFamily };
      }
    }
  }
  return changed;
}
