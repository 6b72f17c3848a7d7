/*
 * Defines the paragraph node of the schema and registers it with its commands. The spec lists the
 * attributes with their defaults, reads some of them from a pasted or parsed p element, and writes
 * the element back with inline style, classes and data attributes. Styles and list classes come
 * from the helpers in paragraphStyle.
 */
import type { NodeSpec } from "prosemirror-model";
import { createNodeExtension } from "../base/extension";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { STYLE_ATTRS, type StyleAttrs } from "../base/styleAttrs";
import { makeApplyStyle } from "./applyStyle";
import { paragraphCommands } from "./paragraphCommands";
import { getListClass, paragraphAttrsToDOMStyle } from "./paragraphStyle";

/**
 * Null means that the paragraph sets nothing itself. The entries after the spread of STYLE_ATTRS
 * win over it, so hangingIndent starts as false even if that list names it.
 */
export const paragraphNodeSpec: NodeSpec = {
  group: "block",
  content: "inline*",
  attrs: specAttrs<ParagraphAttrs>({
    paraId: null,
    textId: null,
    ...(Object.fromEntries(STYLE_ATTRS.map((name) => [name, null])) as StyleAttrs),
    hangingIndent: false,
    listNumFmt: null,
    listIsBullet: null,
    listMarker: null,
    styleId: null,
    defaultTextFormatting: null,
    markChange: null,
    sectionBreakType: null,
    sectionProperties: null,
    bookmarks: null,
    _originalFormatting: null,
    _styleFormatting: null,
    _origins: null,
    _definitions: null,
  }),
  parseDOM: [
    {
      tag: "p",
      // Attributes that are not returned here take their defaults. An empty section break value
      // counts as none.
      getAttrs: (element) => ({
        ...readDataAttrs(element, ["paraId", "alignment", "styleId"]),
        sectionBreakType: element.dataset.sectionBreak || null,
      }),
    },
  ],
  // ProseMirror leaves out attributes whose value is null, so a plain paragraph gets no empty
  // class or data attributes.
  toDOM(node) {
    const attrs = paragraphAttrs(node);
    const classes = [
      getListClass(attrs.numPr, attrs.listIsBullet, attrs.listNumFmt),
      attrs.sectionBreakType && "docx-section-break",
    ];
    return [
      "p",
      {
        style: paragraphAttrsToDOMStyle(attrs),
        class: classes.filter(Boolean).join(" ") || null,
        "data-para-id": attrs.paraId || null,
        "data-alignment": attrs.alignment || null,
        "data-style-id": attrs.styleId || null,
        "data-list-marker": attrs.listMarker || null,
        "data-section-break": attrs.sectionBreakType,
      },
      0,
    ];
  },
};

export const ParagraphExtension = createNodeExtension({
  name: "paragraph",
  schemaNodeName: "paragraph",
  nodeSpec: paragraphNodeSpec,
  // applyStyle needs the finished schema, so the commands are put together here and not when the
  // extension is defined.
  onSchemaReady: ({ schema }) => ({
    commands: { ...paragraphCommands, applyStyle: makeApplyStyle(schema) },
  }),
});
