/*
 * Reads, sets and removes the link at the selection. `readSelectedLink` supplies what the dialog
 * shows, and `applyLink` and `removeLink` run commands that act on the selected text or, at a
 * caret, on the whole link found by `findLinkAround`. Plain selections are left to the shared
 * hyperlink commands; the code here handles carets and changed display texts.
 */
import { type EditorState, TextSelection } from "prosemirror-state";
import type { EditorCommand } from "../../schema/base/extension";
import * as commands from "../../schema/commands";
import { getSelectedText } from "../../schema/input/getSelectedText";
import { replacingMarks } from "../../schema/marks/currentMarks";
import { getHyperlinkAttrs } from "../../schema/marks/hyperlinkCommands";
import type { OpenDocument } from "../OpenDocument";
import { runCommand } from "./runCommand";

export interface SelectedLink {
  selectedText: string;
  /** The link that is there already. */
  link: { url: string; displayText: string; tooltip?: string } | null;
}

/** What the link dialog starts with; null when there is no text to be linked. */
export function readSelectedLink(openDocument: OpenDocument): SelectedLink | null {
  const state = openDocument.getActiveEditorView()?.state;
  if (!state || openDocument.props.readOnly) return null;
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

/**
 * Links the selected text or the link around the caret. Another display text takes its place; at a mere caret
 * it is written there, or else the address.
 */
export const applyLink = (openDocument: OpenDocument, link: NewLink) =>
  runCommand(openDocument, putLink(link));

const putLink =
  ({ url = "", displayText, tooltip }: NewLink): EditorCommand =>
  (state, dispatch) => {
    const { doc, schema, selection, tr } = state;
    const link = selection.empty ? findLinkAround(state) : null;
    const { from, to } = link ?? selection;
    const present = doc.textBetween(from, to);
    const words = present.trim();
    // New text is written at a bare caret, or when the display text differs from the words that
    // are there. Blanks around the words don't count as a difference, and a selection of nothing
    // but blanks is not replaced.
    const isOtherText = from === to || (words && displayText && displayText !== words);
    if (!isOtherText && !link) return commands.setHyperlink(url, tooltip)(state, dispatch);

    const mark = schema.mark("hyperlink", { href: url, tooltip: tooltip ?? null });
    if (isOtherText) {
      // With "road " and the new text "way" the result is "way ". The replacement is a function,
      // since in a string "$&" and the like would be read as patterns.
      const text = present.replace(words, () => displayText || url); // blanks beside the words stay
      // `insertText` replaces the selection, so the link has to be selected first; otherwise the
      // text would land beside the caret within it.
      if (link) tr.setSelection(TextSelection.create(doc, from, to));
      tr.setStoredMarks(replacingMarks(state)).insertText(text);
      // The selection ends behind the inserted text, so counting back its length gives the range
      // to be linked.
      const end = tr.selection.to;
      tr.addMark(end - text.length, end, mark);
    } else {
      tr.addMark(from, to, mark);
    }
    dispatch?.(tr.scrollIntoView());
    return true;
  };

export const removeLink = (openDocument: OpenDocument) => runCommand(openDocument, unlink);

const unlink: EditorCommand = (state, dispatch) => {
  // At a caret the whole link is removed, not just the piece with the same formatting.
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
  // Neighbouring nodes with the same link are joined into a run, and an unlinked node ends it, so
  // the same address further on stays separate. With "long " at 1 to 6, a bold "road" at 6 to 10
  // and the caret at 3, `found` is first 1 to 6 and then grows to 1 to 10. A caret at either edge
  // counts as inside.
  parent.forEach((node, offset) => {
    const from = start + offset;
    if (!link.isInSet(node.marks)) run = null;
    else run = { from: run?.from ?? from, to: from + node.nodeSize };
    if (run && run.from <= $from.pos && run.to >= $from.pos) found = run;
  });
  return found;
}
