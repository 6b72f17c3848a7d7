/*
 * Gives each heading a fresh bookmark and inserts a title with one linked line for each of them at
 * the selection's start, all in one transaction. The headings are found in the old document, so
 * their positions serve only until the insertion moves what is behind it. Changing bookmarks moves
 * nothing and can come first.
 */
import type { Mark, Node } from "prosemirror-model";
import type { EditorSchema } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { attrsOfStyle } from "../base/paragraphStyles";
import { setParagraphAttrs } from "../base/selectedParagraphs";
import { defaultFormattingToMarks } from "../marks/defaultTextFormatting";
import { collectHeadings } from "./headings";
import { placeBetweenBlocks } from "./splitParagraph";

/**
 * Half an inch for each level below the top: a heading of level 2 is indented by 1440.
 */
const INDENT_TWIPS = 720;
const BOOKMARK_PREFIX = "_Toc";

/** Inserts a table of contents that links to the headings. Declines when there are none. */
export const generateTOC: EditorCommand = (state, dispatch) => {
  const headings = collectHeadings(state.doc);
  if (headings.length === 0) return false;
  if (!dispatch) return true;
  const { tr } = state;
  const { nodes, marks }: EditorSchema = state.schema;

  const createLine = (
    styleId: string,
    own: Partial<ParagraphAttrs>,
    text: string,
    mark: Mark,
  ): Node => {
    const attrs = { ...attrsOfStyle(state, styleId), ...own };
    const look = defaultFormattingToMarks(attrs.defaultTextFormatting ?? {}, state.schema);
    // Text nodes may not be empty. That holds here because `collectHeadings` leaves out headings
    // without text.
    return nodes.paragraph.create(attrs, state.schema.text(text, mark.addToSet(look)));
  };

  const title = createLine(
    "TOCHeading",
    { alignment: "center" },
    "Table of Contents",
    marks.bold.create(),
  );
  const entries = headings.map(({ text, level, pmPos }) => {
    const name = `${BOOKMARK_PREFIX}${randomInteger(100_000_000, 999_999_999)}`;
    const heading = state.doc.nodeAt(pmPos);
    const bookmarks = (heading && paragraphAttrs(heading).bookmarks) ?? [];
    // Bookmarks from an earlier run are replaced, so they do not pile up; those with other names
    // stay.
    setParagraphAttrs(tr, pmPos, {
      bookmarks: [
        ...bookmarks.filter((bookmark) => !bookmark.name.startsWith(BOOKMARK_PREFIX)),
        { id: randomInteger(0, 2_147_483_646), name },
      ],
    });
    // Style names count from 1 and levels from 0: level 1 gives TOC2 with 720. The top level sets
    // no indent and so keeps that of its style.
    const indent = level > 0 ? { indentLeft: level * INDENT_TWIPS } : {};
    const link = marks.hyperlink.create({ href: `#${name}` });
    return createLine(`TOC${level + 1}`, indent, text, link);
  });
  // Only now, since so far every heading stood where it was found.
  tr.insert(placeBetweenBlocks(tr, state.selection.from), [title, ...entries]);
  dispatch(tr.scrollIntoView());
  return true;
};

/**
 * Both ends are included: 0 and 2 give 0, 1 or 2.
 */
const randomInteger = (min: number, max: number) =>
  min + Math.floor(Math.random() * (max - min + 1));
