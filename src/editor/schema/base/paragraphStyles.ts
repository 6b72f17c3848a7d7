import type { Node } from "prosemirror-model";
import { type EditorState, Plugin, PluginKey } from "prosemirror-state";
import type { EditorSchema } from "./editorSchema";
import type { ParagraphAttrs } from "./nodeAttrs";

/** What commands need to know of the document's styles. */
export interface ParagraphStyles {
  /** How an empty paragraph looks in this style, or in the default one. */
  attrsOf: (styleId: string | null) => Partial<ParagraphAttrs>;
  /** The style for what is written behind a paragraph in this one; undefined when it names none. */
  nextOf: (styleId: string | null) => string | undefined;
}

const paragraphStylesKey = new PluginKey<ParagraphStyles>("paragraphStyles");

export const createParagraphStylesPlugin = (styles: ParagraphStyles): Plugin<ParagraphStyles> =>
  new Plugin({ key: paragraphStylesKey, state: { init: () => styles, apply: () => styles } });

/** For a new paragraph: what it would show after it was saved and read again. */
export const attrsOfStyle = (
  state: EditorState,
  styleId: string | null = null,
): Partial<ParagraphAttrs> => ({
  ...paragraphStylesKey.getState(state)?.attrsOf(styleId),
  styleId,
});

/** An empty paragraph as it is shown again when the file is opened. */
export const createParagraph = (state: EditorState): Node =>
  (state.schema as EditorSchema).nodes.paragraph.create(attrsOfStyle(state));

/** What is written behind a paragraph in this style; null when that goes on as it is. */
export function attrsBehindStyle(
  state: EditorState,
  styleId: string | null,
): Partial<ParagraphAttrs> | null {
  const next = paragraphStylesKey.getState(state)?.nextOf(styleId);
  return next === undefined || next === styleId ? null : attrsOfStyle(state, next);
}
