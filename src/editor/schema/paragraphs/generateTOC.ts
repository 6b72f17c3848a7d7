import type { EditorSchema } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { paragraphAttrs } from "../base/nodeAttrs";
import { setParagraphAttrs } from "../base/selectedParagraphs";
import { collectHeadings } from "./headings";
import { placeBetweenBlocks } from "./splitParagraph";

const INDENT_TWIPS = 720;
const BOOKMARK_PREFIX = "_Toc";

/** Inserts a table of contents that links to the headings. Declines when there are none. */
export const generateTOC: EditorCommand = (state, dispatch) => {
  const headings = collectHeadings(state.doc);
  if (headings.length === 0) return false;
  if (!dispatch) return true;
  const { tr } = state;
  const { nodes, marks }: EditorSchema = state.schema;

  const title = nodes.paragraph.create(
    { styleId: "TOCHeading", alignment: "center" },
    state.schema.text("Table of Contents", [marks.bold.create()]),
  );
  const entries = headings.map(({ text, level, pmPos }) => {
    const name = `${BOOKMARK_PREFIX}${randomInteger(100_000_000, 999_999_999)}`;
    const heading = state.doc.nodeAt(pmPos);
    const bookmarks = (heading && paragraphAttrs(heading).bookmarks) ?? [];
    setParagraphAttrs(tr, pmPos, {
      bookmarks: [
        ...bookmarks.filter((bookmark) => !bookmark.name.startsWith(BOOKMARK_PREFIX)),
        { id: randomInteger(0, 2_147_483_646), name },
      ],
    });
    return nodes.paragraph.create(
      { styleId: `TOC${level + 1}`, indentLeft: level > 0 ? level * INDENT_TWIPS : null },
      state.schema.text(text, [marks.hyperlink.create({ href: `#${name}` })]),
    );
  });
  // Only now, since so far every heading stood where it was found.
  tr.insert(placeBetweenBlocks(tr, state.selection.from), [title, ...entries]);
  dispatch(tr.scrollIntoView());
  return true;
};

const randomInteger = (min: number, max: number) =>
  min + Math.floor(Math.random() * (max - min + 1));
