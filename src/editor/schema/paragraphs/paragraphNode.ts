import type { NodeSpec } from "prosemirror-model";
import { createNodeExtension } from "../base/extension";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { makeApplyStyle } from "./applyStyle";
import { paragraphCommands } from "./paragraphCommands";
import { getListClass, paragraphAttrsToDOMStyle } from "./paragraphStyle";

export const paragraphNodeSpec: NodeSpec = {
  group: "block",
  content: "inline*",
  attrs: specAttrs<ParagraphAttrs>({
    paraId: null,
    textId: null,
    alignment: null,
    spaceBefore: null,
    spaceAfter: null,
    lineSpacing: null,
    lineSpacingRule: null,
    indentLeft: null,
    indentRight: null,
    indentFirstLine: null,
    hangingIndent: false,
    numPr: null,
    listNumFmt: null,
    listIsBullet: null,
    listMarker: null,
    styleId: null,
    borders: null,
    shading: null,
    tabs: null,
    pageBreakBefore: null,
    keepNext: null,
    keepLines: null,
    contextualSpacing: null,
    defaultTextFormatting: null,
    markChange: null,
    sectionBreakType: null,
    sectionProperties: null,
    outlineLevel: null,
    bookmarks: null,
    _originalFormatting: null,
    _styleFormatting: null,
    _origins: null,
    _definitions: null,
  }),
  parseDOM: [
    {
      tag: "p",
      getAttrs: (element) => ({
        ...readDataAttrs(element, ["paraId", "alignment", "styleId"]),
        sectionBreakType: element.dataset.sectionBreak || null,
      }),
    },
  ],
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
  onSchemaReady: ({ schema }) => ({
    commands: { ...paragraphCommands, applyStyle: makeApplyStyle(schema) },
  }),
});
