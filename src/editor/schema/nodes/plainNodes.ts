/*
 * Registers the simple nodes of the schema: the document itself, text, line breaks, tabs, rules
 * and page breaks. The document names the nodes it accepts one by one and needs at least one of
 * them, so putting a new node in the "block" group does not by itself allow it at the top level.
 * Two of the nodes also bring a keyboard shortcut.
 */
import { createNodeExtension } from "../base/extension";
import type { PageBreakAttrs } from "../base/nodeAttrs";
import { specAttrs } from "../base/specAttrs";
import { insertPageBreak } from "../paragraphs/insertPageBreak";

// The nodes with few attributes or none.

export const DocExtension = createNodeExtension({
  name: "doc",
  schemaNodeName: "doc",
  nodeSpec: { content: "(paragraph | horizontalRule | pageBreak | table | textBox)+" },
});

/**
 * ProseMirror requires a node type called "text" in a schema.
 */
export const TextExtension = createNodeExtension({
  name: "text",
  schemaNodeName: "text",
  nodeSpec: { group: "inline" },
});

export const HardBreakExtension = createNodeExtension({
  name: "hardBreak",
  schemaNodeName: "hardBreak",
  nodeSpec: {
    inline: true,
    group: "inline",
    selectable: false,
    // Preformatted text that is pasted keeps its lines.
    linebreakReplacement: true,
    parseDOM: [{ tag: "br" }],
    toDOM: () => ["br"],
  },
  onSchemaReady: ({ schema }) => ({
    keyboardShortcuts: {
      "Shift-Enter": (state, dispatch) => {
        const hardBreak = schema.nodes.hardBreak.create();
        // `dispatch` is missing when a caller only asks whether the command applies. The break
        // replaces what is selected and takes on the marks of that place.
        dispatch?.(state.tr.replaceSelectionWith(hardBreak).scrollIntoView());
        return true;
      },
    },
  }),
});

export const TabExtension = createNodeExtension({
  name: "tab",
  schemaNodeName: "tab",
  nodeSpec: {
    inline: true,
    group: "inline",
    selectable: false,
    // What a tab to a place of the column says; see `PositionTab`.
    attrs: { position: { default: null } },
    parseDOM: [{ tag: "span.docx-tab", priority: 60 }],
    // The position is not written, so a tab that is read from HTML has a null position.
    toDOM: () => [
      "span",
      { class: "docx-tab", style: "display: inline-block; min-width: 16px; white-space: pre;" },
      "\t",
    ],
  },
});

export const HorizontalRuleExtension = createNodeExtension({
  name: "horizontalRule",
  schemaNodeName: "horizontalRule",
  nodeSpec: { group: "block", parseDOM: [{ tag: "hr" }], toDOM: () => ["hr"] },
});

export const PageBreakExtension = createNodeExtension({
  name: "pageBreak",
  schemaNodeName: "pageBreak",
  nodeSpec: {
    group: "block",
    atom: true,
    selectable: true,
    attrs: specAttrs<PageBreakAttrs>({ markChange: null, _origins: null }),
    parseDOM: [{ tag: "div.docx-page-break" }],
    toDOM: () => ["div", { class: "docx-page-break" }],
  },
  // "Mod" is Cmd on a Mac and Ctrl elsewhere.
  onSchemaReady: () => ({ keyboardShortcuts: { "Mod-Enter": insertPageBreak } }),
});
