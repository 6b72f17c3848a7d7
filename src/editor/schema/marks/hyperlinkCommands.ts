/*
 * Reads, sets, inserts and removes links on the text of a document. A link is a mark, so the
 * commands rest on setMark, removeMark and insertMarkedText, and add only what is special to
 * links. Each takes the mark's type as an argument, since the type belongs to a schema.
 */
import type { Mark, MarkType, Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";
import { type MarkAttrs, markAttrs } from "../base/markAttrs";
import { insertMarkedText } from "./insertMarkedText";
import { removeMark, setMark } from "./markCommands";

type LinkTarget = Pick<MarkAttrs["hyperlink"], "href" | "tooltip">;

/** The link at the cursor, else the first one in the selection; null without one. */
export function getHyperlinkAttrs(state: EditorState): LinkTarget | null {
  const { selection, storedMarks } = state;
  const link = selection.empty
    ? findLink(storedMarks ?? selection.$from.marks())
    : firstSelectedLink(state);
  if (!link) return null;
  const { href, tooltip } = markAttrs<"hyperlink">(link);
  return { href, tooltip };
}

const findLink = (marks: readonly Mark[]) => marks.find(({ type }) => type.name === "hyperlink");

/**
 * Returning false keeps the walk from going deeper but not from visiting the next siblings, so ??=
 * is what keeps the first link from being replaced by a later one.
 */
function firstSelectedLink({ doc, selection }: EditorState): Mark | undefined {
  let link: Mark | undefined;
  for (const { $from, $to } of selection.ranges) {
    doc.nodesBetween($from.pos, $to.pos, (node) => {
      link ??= findLink(node.marks);
      return !link;
    });
  }
  return link;
}

export const setHyperlink =
  (type: MarkType, href: string, tooltip?: string): EditorCommand =>
  (state, dispatch) =>
    !state.selection.empty && setMark(type, target(href, tooltip))(state, dispatch);

export const insertHyperlink = (type: MarkType, text: string, href: string, tooltip?: string) =>
  insertMarkedText(text, type.create(target(href, tooltip)));

/**
 * An empty tooltip is stored as null, so that "no tooltip" has one form. A new link names no rId
 * and gets the mark's default.
 */
const target = (href: string, tooltip?: string): LinkTarget => ({ href, tooltip: tooltip || null });

/** At a cursor the text around it loses its link, up to where its formatting changes. */
export const removeHyperlink =
  (type: MarkType): EditorCommand =>
  (state, dispatch) => {
    const { $from, empty } = state.selection;
    if (!empty) return removeMark(type)(state, dispatch);
    // Link marks are not inclusive, so a cursor right behind a link has none and the command
    // declines.
    if (!type.isInSet($from.marks())) return false;
    // Within a text nodeBefore and nodeAfter are its two halves, so "on|e" gives 2 and 1 and the
    // whole text is covered. A neighbour without a link adds 0.
    const linkedSize = (node: Node | null) =>
      node && type.isInSet(node.marks) ? node.nodeSize : 0;
    const from = $from.pos - linkedSize($from.nodeBefore);
    const to = $from.pos + linkedSize($from.nodeAfter);
    dispatch?.(state.tr.removeMark(from, to, type).scrollIntoView());
    return true;
  };
