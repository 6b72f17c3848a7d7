/*
 * Wraps inline content in a span that carries the settings of a content control as data
 * attributes. The content stays ordinary editable text, since the node is no atom and its children
 * are drawn inside the span. Reading the span back restores the settings, with `checked` as the
 * one that needs three states.
 */
import type { NodeSpec } from "prosemirror-model";
import { createNodeExtension } from "../base/extension";
import { type SdtAttrs, sdtAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";

/** A content control: a frame around inline content, which the author edits in place. */
const sdtNodeSpec: NodeSpec = {
  inline: true,
  group: "inline",
  content: "inline*",
  attrs: specAttrs<SdtAttrs>({
    sdtType: "richText",
    alias: null,
    tag: null,
    lock: null,
    placeholder: null,
    showingPlaceholder: false,
    dateFormat: null,
    listItems: null,
    checked: null,
  }),
  parseDOM: [
    {
      tag: "span.docx-sdt",
      priority: 60,
      getAttrs: (element) => ({
        ...readDataAttrs(element, [
          "sdtType",
          "alias",
          "tag",
          "lock",
          "placeholder",
          "dateFormat",
          "listItems",
        ]),
        showingPlaceholder: element.dataset.showingPlaceholder === "true",
        checked: CHECKED.get(element.dataset.checked),
      }),
    },
  ],
  // `checked` is written without a fallback to null, because false has to appear as "false" to
  // differ from a control that has no such state. The 0 at the end marks where the children go and
  // has to be the only child of its element.
  toDOM(node) {
    const attrs = sdtAttrs(node);
    return [
      "span",
      {
        class: `docx-sdt docx-sdt-${attrs.sdtType}`,
        "data-sdt-type": attrs.sdtType,
        "data-alias": attrs.alias || null,
        "data-tag": attrs.tag || null,
        "data-lock": attrs.lock || null,
        "data-placeholder": attrs.placeholder || null,
        "data-date-format": attrs.dateFormat || null,
        "data-list-items": attrs.listItems || null,
        "data-showing-placeholder": attrs.showingPlaceholder || null,
        "data-checked": attrs.checked,
        style:
          attrs.sdtType === "checkbox"
            ? "border: 1px solid #ccc; border-radius: 3px; padding: 0 2px; display: inline;"
            : "border-bottom: 1px dashed #999; padding: 0 1px; display: inline;",
      },
      0,
    ];
  },
};

/**
 * Any other value, or none, gives undefined, for which the schema puts in its default of null. So
 * true, false and null each come back as they were.
 */
const CHECKED = new Map<string | undefined, boolean>([
  ["true", true],
  ["false", false],
]);

export const SdtExtension = createNodeExtension({
  name: "sdt",
  schemaNodeName: "sdt",
  nodeSpec: sdtNodeSpec,
});
