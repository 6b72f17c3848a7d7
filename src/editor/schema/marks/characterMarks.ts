import type { ColorValue } from "../../../model/formatting";
import type { MarkName } from "../base/editorSchema";
import {
  createMarkExtension,
  type ExtensionContext,
  type ExtensionRuntime,
} from "../base/extension";
import { type MarkAttrs, markAttrs } from "../base/markAttrs";
import { specAttrs } from "../base/specAttrs";
import { mapUnderlineStyle } from "./formattingToCss";
import { setMark, toggleMark } from "./markCommands";
import { styleRule } from "./markRules";

/** Switches the mark on and off, by a command and perhaps a key. */
function toggleRuntime(mark: MarkName, command: string, key?: string) {
  // The mark type can only be looked up in a finished schema, so this returns a function for
  // onSchemaReady and not the runtime itself.
  return ({ schema }: ExtensionContext): ExtensionRuntime => {
    // The command entry is a factory that hands out this toggle, while the key is bound to the
    // toggle directly, so both do the same.
    const toggle = toggleMark(schema.marks[mark]);
    return {
      commands: { [command]: () => toggle },
      keyboardShortcuts: key ? { [key]: toggle } : undefined,
    };
  };
}

/**
 * In getAttrs false rejects the element and null accepts it with default attributes, so a b
 * element with normal weight is passed over. The callbacks of styleRule say it differently: an
 * object is a match and null is none. Weights from 500 up count as bold, 400 does not.
 */
export const BoldExtension = createMarkExtension({
  name: "bold",
  schemaMarkName: "bold",
  markSpec: {
    attrs: specAttrs<MarkAttrs["bold"]>({ isOwn: null }),
    parseDOM: [
      { tag: "strong" },
      // Some programs wrap all that is copied in a <b> that is not bold.
      { tag: "b", getAttrs: (element) => element.style.fontWeight !== "normal" && null },
      styleRule(({ style }) => (/^(bold(er)?|[5-9]\d\d)$/.test(style.fontWeight) ? {} : null)),
    ],
    // The 0 is the place where ProseMirror puts the marked text.
    toDOM: () => ["strong", 0],
  },
  onSchemaReady: toggleRuntime("bold", "toggleBold", "Mod-b"),
});

export const ItalicExtension = createMarkExtension({
  name: "italic",
  schemaMarkName: "italic",
  markSpec: {
    attrs: specAttrs<MarkAttrs["italic"]>({ isOwn: null }),
    parseDOM: [
      { tag: "i" },
      { tag: "em" },
      styleRule(({ style }) => (style.fontStyle === "italic" ? {} : null)),
    ],
    toDOM: () => ["em", 0],
  },
  onSchemaReady: toggleRuntime("italic", "toggleItalic", "Mod-i"),
});

/**
 * Parsing tells only that there is an underline, so text read from HTML gets the defaults: a
 * single line without a colour of its own.
 */
export const UnderlineExtension = createMarkExtension({
  name: "underline",
  schemaMarkName: "underline",
  markSpec: {
    attrs: specAttrs<MarkAttrs["underline"]>({ style: "single", color: null }),
    parseDOM: [
      { tag: "u" },
      styleRule(({ style }) => (style.textDecorationLine.includes("underline") ? {} : null)),
    ],
    toDOM(mark) {
      const { style, color } = markAttrs<"underline">(mark);
      const lineStyle = mapUnderlineStyle(style);
      // The shorthand has to come first, because it resets the style and colour of the line that
      // are set after it. Solid is what CSS draws anyway, and without an rgb value the line takes
      // the colour of the text.
      let css = "text-decoration: underline";
      if (lineStyle !== "solid") css += `; text-decoration-style: ${lineStyle}`;
      if (color?.rgb) css += `; text-decoration-color: #${color.rgb}`;
      return ["span", { style: css }, 0];
    },
  },
  onSchemaReady(context) {
    // The toggle's runtime is made on the spot, so that setUnderlineStyle can join its commands.
    const { commands, keyboardShortcuts } = toggleRuntime(
      "underline",
      "toggleUnderline",
      "Mod-u",
    )(context);
    const setUnderlineStyle = (style: string, color?: ColorValue) =>
      setMark(context.schema.marks.underline, { style, color });
    return { commands: { ...commands, setUnderlineStyle }, keyboardShortcuts };
  },
});

/**
 * Single and double are one mark with an attribute, so a piece of text cannot carry both.
 */
export const StrikeExtension = createMarkExtension({
  name: "strike",
  schemaMarkName: "strike",
  markSpec: {
    attrs: specAttrs<MarkAttrs["strike"]>({ double: false }),
    parseDOM: [
      { tag: "s" },
      { tag: "strike" },
      { tag: "del" },
      styleRule(({ style }) => (style.textDecorationLine.includes("line-through") ? {} : null)),
    ],
    toDOM: () => ["s", 0],
  },
  onSchemaReady: toggleRuntime("strike", "toggleStrike"),
});

// "excludes" must name the mark itself too: the text would carry it twice otherwise.
export const SuperscriptExtension = createMarkExtension({
  name: "superscript",
  schemaMarkName: "superscript",
  markSpec: {
    excludes: "superscript subscript",
    parseDOM: [
      { tag: "sup" },
      styleRule(({ style }) => (style.verticalAlign === "super" ? {} : null)),
    ],
    toDOM: () => ["sup", 0],
  },
  onSchemaReady: toggleRuntime("superscript", "toggleSuperscript"),
});

/**
 * Has the same exclusion list as superscript: adding either mark drops the other, so no text is
 * raised and lowered at once.
 */
export const SubscriptExtension = createMarkExtension({
  name: "subscript",
  schemaMarkName: "subscript",
  markSpec: {
    excludes: "superscript subscript",
    parseDOM: [
      { tag: "sub" },
      styleRule(({ style }) => (style.verticalAlign === "sub" ? {} : null)),
    ],
    toDOM: () => ["sub", 0],
  },
  onSchemaReady: toggleRuntime("subscript", "toggleSubscript"),
});

/**
 * The text keeps its letters as typed; only the CSS shows them as capitals.
 */
export const AllCapsExtension = createMarkExtension({
  name: "allCaps",
  schemaMarkName: "allCaps",
  markSpec: {
    parseDOM: [styleRule(({ style }) => (style.textTransform === "uppercase" ? {} : null))],
    toDOM: () => ["span", { style: "text-transform: uppercase" }, 0],
  },
});

export const SmallCapsExtension = createMarkExtension({
  name: "smallCaps",
  schemaMarkName: "smallCaps",
  markSpec: {
    parseDOM: [styleRule(({ style }) => (style.fontVariantCaps === "small-caps" ? {} : null))],
    // Written with the shorthand, which the browser splits up, so the parse rule finds it again
    // under fontVariantCaps.
    toDOM: () => ["span", { style: "font-variant: small-caps" }, 0],
  },
});
