import type { Mark } from "prosemirror-model";
import { HIGHLIGHT_COLORS } from "../../../model/colors";
import type { TextFormatting } from "../../../model/formatting";
import { remember } from "../../../model/remember";
import { markAttrs } from "../../schema/base/markAttrs";
import { setFields } from "../../schema/base/setFields";
import {
  defaultFormattingToMarks,
  marksToFormatting,
} from "../../schema/marks/defaultTextFormatting";
import { schema } from "../../schema/schema";

/** The marks that show a run's formatting. */
export const textFormattingToMarks = (formatting: TextFormatting = {}): readonly Mark[] =>
  defaultFormattingToMarks(formatting, schema);

/** The formatting that a run needs to look as the marks say; empty when they say nothing. */
export const marksToTextFormatting = (marks: readonly Mark[]): TextFormatting =>
  Object.assign({}, ...marks.map(formattingOfMark));

const formattingOfMark = remember(
  (mark: Mark) => SAVED_MARKS[mark.type.name]?.(mark) ?? marksToFormatting([mark]),
);

/** The marks that the toolbar does not offer, and those of which the file says more than it does. */
const SAVED_MARKS: Readonly<Record<string, (mark: Mark) => TextFormatting>> = {
  bold: () => ({ bold: true, boldCs: true }),
  italic: () => ({ italic: true, italicCs: true }),
  highlight(mark) {
    const { color } = markAttrs<"highlight">(mark);
    const rgb = /^#?([\da-f]{6})$/i.exec(color)?.[1];
    if (rgb) return { shading: { pattern: "clear", fill: { rgb } } };
    // Any other CSS colour would make the file invalid.
    return HIGHLIGHT_COLORS.has(color) ? { highlight: color } : {};
  },
  fontSize(mark) {
    const { size } = markAttrs<"fontSize">(mark);
    return { fontSize: size, fontSizeCs: size };
  },
  fontFamily(mark) {
    const family = markAttrs<"fontFamily">(mark);
    return { fontFamily: setFields({ ...family, cs: family.ascii }) };
  },
  allCaps: () => ({ allCaps: true }),
  smallCaps: () => ({ smallCaps: true }),
  characterSpacing: (mark) => setFields(markAttrs<"characterSpacing">(mark)),
  emboss: () => ({ emboss: true }),
  imprint: () => ({ imprint: true }),
  textShadow: () => ({ shadow: true }),
  emphasisMark: (mark) => ({ emphasisMark: markAttrs<"emphasisMark">(mark).type || "dot" }),
  textOutline: () => ({ outline: true }),
};
