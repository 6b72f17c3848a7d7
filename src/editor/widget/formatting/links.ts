import type { EditorState } from "prosemirror-state";
import type { EditorCommand } from "../../schema/base/extension";
import * as commands from "../../schema/commands";
import { getSelectedText } from "../../schema/input/getSelectedText";
import { getHyperlinkAttrs } from "../../schema/marks/hyperlinkCommands";
import type { OpenDocument } from "../OpenDocument";
import { runCommand } from "./runCommand";

export interface SelectedLink {
  selectedText: string;
  /** The link that is there already. */
  link: { url: string; displayText: string; tooltip?: string } | null;
}

/** What the link dialog starts with; null when there is no text to be linked. */
export function readSelectedLink(open: OpenDocument): SelectedLink | null {
  const state = open.getActiveEditorView()?.state;
  if (!state || open.props.readOnly) return null;
  const selectedText = getSelectedText(state);
  const target = getHyperlinkAttrs(state);
  return {
    selectedText,
    link: target && {
      url: target.href,
      displayText: selectedText,
      tooltip: target.tooltip ?? undefined,
    },
  };
}

interface NewLink {
  url?: string;
  displayText?: string;
  tooltip?: string;
}

/** Links the selected text; at a caret the link around it, or else a text of its own. */
export function applyLink(open: OpenDocument, { url = "", displayText, tooltip }: NewLink): void {
  runCommand(open, (state, dispatch) => {
    if (!state.selection.empty) return commands.setHyperlink(url, tooltip)(state, dispatch);
    const link = findLinkAround(state);
    const type = state.schema.marks.hyperlink;
    if (link && type) {
      const { tr } = state;
      if (displayText) tr.insertText(displayText, link.from, link.to);
      const to = displayText ? link.from + displayText.length : link.to;
      tr.removeMark(link.from, to, type);
      tr.addMark(link.from, to, type.create({ href: url, tooltip: tooltip ?? null }));
      dispatch?.(tr.scrollIntoView());
      return true;
    }
    if (!displayText) return false;
    return commands.insertHyperlink(displayText, url, tooltip)(state, dispatch);
  });
}

export const removeLink = (open: OpenDocument) => runCommand(open, unlink);

const unlink: EditorCommand = (state, dispatch) => {
  const link = state.selection.empty ? findLinkAround(state) : null;
  if (!link) return commands.removeHyperlink(state, dispatch);
  dispatch?.(state.tr.removeMark(link.from, link.to, state.schema.marks.hyperlink));
  return true;
};

/** The whole linked text around the caret, also where its formatting changes. */
function findLinkAround({ selection, schema }: EditorState): { from: number; to: number } | null {
  const { $from } = selection;
  const { hyperlink } = schema.marks;
  const link = hyperlink?.isInSet($from.marks());
  if (!link) return null;
  const { parent } = $from;
  const start = $from.start();
  let found: { from: number; to: number } | null = null;
  let run: { from: number; to: number } | null = null;
  parent.forEach((node, offset) => {
    const from = start + offset;
    if (!link.isInSet(node.marks)) run = null;
    else run = { from: run?.from ?? from, to: from + node.nodeSize };
    if (run && run.from <= $from.pos && run.to >= $from.pos) found = run;
  });
  return found;
}
