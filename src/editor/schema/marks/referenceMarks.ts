import type { MarkSpec } from "prosemirror-model";
import { createMarkExtension } from "../base/extension";
import { type MarkAttrs, markAttrs, type RevisionAttrs } from "../base/markAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { insertHyperlink, removeHyperlink, setHyperlink } from "./hyperlinkCommands";
import { classRule } from "./markRules";
import { deleteNoteRef, makeInsertNote } from "./noteCommands";
import { deleteNoteNumber, noteNumberPlugin } from "./noteNumbers";

// The marks that tie text to something else: a link's target, a note, a comment, a tracked change.
// None is inclusive: text typed behind them does not belong to them.

export const HyperlinkExtension = createMarkExtension({
  name: "hyperlink",
  schemaMarkName: "hyperlink",
  markSpec: {
    inclusive: false,
    attrs: {
      href: {},
      ...specAttrs<Omit<MarkAttrs["hyperlink"], "href">>({ tooltip: null, rId: null }),
    },
    parseDOM: [{ tag: "a[href], a[data-href]", getAttrs: readHyperlink }],
    // A target that SAFE_TARGET does not match, such as a file: address or a relative path, goes
    // into data-href. The browser does not follow that, yet readHyperlink finds it there, so the
    // target survives copying and pasting. A tooltip of null writes no title.
    toDOM(mark) {
      const { href, tooltip } = markAttrs<"hyperlink">(mark);
      return [
        "a",
        {
          [SAFE_TARGET.test(href) ? "href" : "data-href"]: href,
          target: "_blank",
          rel: "noopener noreferrer",
          title: tooltip,
        },
        0,
      ];
    },
  },
  onSchemaReady: ({ schema: { marks } }) => ({
    commands: {
      setHyperlink: (href: string, tooltip?: string) =>
        setHyperlink(marks.hyperlink, href, tooltip),
      removeHyperlink: () => removeHyperlink(marks.hyperlink),
      insertHyperlink: (text: string, href: string, tooltip?: string) =>
        insertHyperlink(marks.hyperlink, text, href, tooltip),
    },
  }),
});

// A click must not run a "javascript:" target or open a file of this machine.
export const SAFE_TARGET = /^(#|(https?|mailto|tel|ftp):)/i;

function readHyperlink(element: HTMLElement) {
  // Reads the attribute and not the element's href property, which would turn "#a" into a full
  // address based on the page.
  const href = element.getAttribute("href") ?? element.getAttribute("data-href") ?? "";
  return { href, tooltip: element.title || null };
}

/**
 * One mark serves both footnotes and endnotes, told apart by noteType. The marked text is the
 * number itself. As id has no default, the parse rule supplies "" for an element that carries
 * none.
 */
export const FootnoteRefExtension = createMarkExtension({
  name: "footnoteRef",
  schemaMarkName: "footnoteRef",
  markSpec: {
    inclusive: false,
    attrs: {
      id: {},
      ...specAttrs<Omit<MarkAttrs["footnoteRef"], "id">>({
        noteType: "footnote",
        copyOf: null,
        definitions: null,
      }),
    },
    parseDOM: [
      classRule("sup.docx-footnote-ref, sup.docx-endnote-ref", (element) => ({
        id: "",
        ...readDataAttrs(element, ["id", "noteType"]),
      })),
    ],
    // The class is built from noteType and has to match one of the two selectors above, or the
    // reference would come back as plain superscript text or less. copyOf and definitions are not
    // written.
    toDOM(mark) {
      const { id, noteType } = markAttrs<"footnoteRef">(mark);
      return [
        "sup",
        {
          class: `docx-${noteType}-ref`,
          "data-id": id,
          "data-note-type": noteType,
          // It is the note's id in the file, and not what the page shows.
          "aria-hidden": "true",
        },
        0,
      ];
    },
  },
  onSchemaReady: ({ schema: { marks } }) => ({
    commands: {
      insertFootnote: makeInsertNote(marks.footnoteRef, "footnote"),
      insertEndnote: makeInsertNote(marks.footnoteRef, "endnote"),
      // deleteNoteRef gives a finished command, unlike makeInsertNote, which gives a function that
      // takes the id. The arrow makes it callable in the same way as the others.
      deleteNoteRef: () => deleteNoteRef(marks.footnoteRef),
    },
    keyboardShortcuts: {
      Backspace: deleteNoteNumber("backward"),
      Delete: deleteNoteNumber("forward"),
    },
    plugins: [noteNumberPlugin],
  }),
});

export const CommentExtension = createMarkExtension({
  name: "comment",
  schemaMarkName: "comment",
  markSpec: {
    inclusive: false,
    attrs: specAttrs<MarkAttrs["comment"]>({ commentId: 0 }),
    parseDOM: [
      classRule("span.docx-comment", (element) => readDataAttrs(element, [], ["commentId"])),
    ],
    // The class begins with "docx-", which styleRule skips, so this background is not read back as
    // formatting of the text.
    toDOM: (mark) => [
      "span",
      {
        class: "docx-comment",
        "data-comment-id": markAttrs<"comment">(mark).commentId,
        style:
          "background-color: rgba(255, 212, 0, 0.25); border-bottom: 2px solid rgba(255, 212, 0, 0.6);",
      },
      0,
    ],
  },
});

/**
 * Builds the spec that insertions and deletions share. className goes into both the selector and
 * the output, which keeps reading and writing in step. The colour and line only show the change:
 * as the class begins with "docx-", styleRule does not take them for the text's own colour and
 * underline.
 */
const revisionSpec = (className: string, color: string, line: string): MarkSpec => ({
  inclusive: false,
  attrs: specAttrs<RevisionAttrs>({ revisionId: 0, author: "", date: null }),
  parseDOM: [
    classRule(`span.${className}`, (element) =>
      readDataAttrs(element, ["author", "date"], ["revisionId"]),
    ),
  ],
  toDOM(mark) {
    const { revisionId, author, date } = markAttrs<"insertion" | "deletion">(mark);
    return [
      "span",
      {
        class: className,
        "data-revision-id": revisionId,
        "data-author": author,
        "data-date": date,
        style: `color: ${color}; text-decoration: ${line}; text-decoration-color: ${color};`,
      },
      0,
    ];
  },
});

export const InsertionExtension = createMarkExtension({
  name: "insertion",
  schemaMarkName: "insertion",
  markSpec: revisionSpec("docx-insertion", "#2e7d32", "underline"),
});

/**
 * Deleted text stays in the document and is merely marked, so it still takes up positions there.
 */
export const DeletionExtension = createMarkExtension({
  name: "deletion",
  schemaMarkName: "deletion",
  markSpec: revisionSpec("docx-deletion", "#c62828", "line-through"),
});
