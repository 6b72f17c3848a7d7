/*
 * Turns a formatting action from the toolbar into an editor command and runs it on the open
 * document. Actions that are plain strings are looked up in a table, while those that carry a
 * value are converted to what the commands expect, such as half-points for font sizes. Paragraph
 * styles take the longest way, because they are resolved from the document's package and may get
 * indents from a numbering level.
 */
import { DEFAULT_FONT_SIZE } from "../../../layout/flow/flowBlock";
import { definedFields } from "../../../model/definedFields";
import type { NumberingDefinitions } from "../../../model/numberingDefinitions";
import { createNumberingMap } from "../../../model/numberingMap";
import { halfPointsToPoints, pointsToHalfPoints } from "../../../model/units";
import type { EditorCommand } from "../../schema/base/extension";
import * as commands from "../../schema/commands";
import { changeFontSizes } from "../../schema/marks/fontSizes";
import { removeList } from "../../schema/paragraphs/listCommands";
import { type ResolvedStyle, resolverOf } from "../../state/convert/styleResolver";
import { FORMAT_COMMANDS, type FormatAction, findCommand } from "../../ui/commands/formatCommands";
import { mapHexToHighlightName } from "../../ui/options/colors";
import { firstFontFamily } from "../../ui/options/fonts";
import type { OpenDocument } from "../OpenDocument";
import { runCommand } from "./runCommand";

/** Formats the selection of the text, or of the header or footer that is being edited. */
export const applyFormat = (openDocument: OpenDocument, action: TextAction) =>
  runCommand(openDocument, commandFor(action, openDocument));

/** All but the one that opens a dialog. */
type TextAction = Exclude<FormatAction, "insertLink">;

function commandFor(action: TextAction, openDocument: OpenDocument): EditorCommand {
  if (typeof action === "string") {
    // The toggles know only the lists that the editor made.
    const { selectionFormatting } = openDocument.selection.getSnapshot();
    // Only the list kind that is already on is removed. Asking for bullets inside a numbered list
    // finds no match here and goes on to the normal command.
    const endsList = FORMAT_COMMANDS.list.some(
      (list) => list.action === action && list.isOn(selectionFormatting),
    );
    return endsList ? removeList : findCommand(action);
  }
  // There is no default case: under strict null checks, the return type makes the compiler reject
  // an action type that is not handled.
  switch (action.type) {
    case "alignment":
      return commands.setAlignment(action.value);
    case "textColor":
      return action.value.auto ? commands.clearTextColor : commands.setTextColor(action.value);
    case "highlightColor":
      // A colour without a highlight name is passed on as it came.
      return commands.setHighlight(mapHexToHighlightName(action.value) ?? action.value);
    case "fontSize":
      // Sizes are stored as whole half-points: 11.3 points are 22.6, which becomes 23.
      return commands.setFontSize(Math.round(pointsToHalfPoints(action.value)));
    case "fontSizeStep":
      // `action.value` is a function from points to points. A stored size of 22 is passed to it as
      // 11, and an answer of 12 is stored as 24. Text without a size of its own starts from the
      // default, which is already in points.
      return changeFontSizes((size) => {
        const points = size === undefined ? DEFAULT_FONT_SIZE : halfPointsToPoints(size);
        return pointsToHalfPoints(action.value(points));
      });
    case "fontFamily":
      return commands.setFontFamily(firstFontFamily(action.value));
    case "lineSpacing":
      return commands.setLineSpacing(action.value);
    case "applyStyle": {
      const { styles, numbering } = openDocument.getDocument().package;
      // Without styles in the package this stays undefined, and the command gets the style's id
      // alone.
      const style = styles && resolverOf(styles).resolveParagraphStyle(action.value);
      return commands.applyStyle(action.value, style && withListIndents(style, numbering));
    }
  }
}

/** A style that makes list items leaves their indents to its list, unless it has some. */
function withListIndents(style: ResolvedStyle, numbering: NumberingDefinitions): ResolvedStyle {
  // A `numId` of 0 counts as no list, so nothing is looked up. A level that cannot be found adds
  // no indents either.
  const { numId = 0, ilvl = 0 } = style.paragraphFormatting?.numPr ?? {};
  const { pPr = {} } = numId ? (createNumberingMap(numbering).getLevel(numId, ilvl) ?? {}) : {};
  const { indentLeft, indentFirstLine, hangingIndent } = pPr;
  const indents = definedFields({ indentLeft, indentFirstLine, hangingIndent });
  // The style's own formatting is spread last and wins field by field. If the level has a left
  // indent of 720 and a hanging one of 360, and the style sets only the left to 1000, the result
  // is 1000 and 360. The resolved style itself is not changed.
  return { ...style, paragraphFormatting: { ...indents, ...style.paragraphFormatting } };
}
