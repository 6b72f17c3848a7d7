/*
 * Describes a document field, such as a page number or a merge field, as one inline unit of the
 * editor's schema. A field goes out as a span whose text is its stored result, or a placeholder
 * made from its kind and instruction when that result is empty. The parse rule reads the same span
 * back, so the data attributes on both sides have to agree.
 */
import type { NodeSpec } from "prosemirror-model";
import { createNodeExtension } from "../base/extension";
import { type FieldAttrs, fieldAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";

const fieldNodeSpec: NodeSpec = {
  inline: true,
  group: "inline",
  atom: true,
  selectable: false, // the caret passes over it, and a letter never takes its place
  attrs: specAttrs<FieldAttrs>({
    fieldType: "UNKNOWN",
    instruction: "",
    displayText: "",
    parts: null,
    fieldKind: "simple",
    fldLock: false,
    dirty: false,
  }),
  parseDOM: [
    {
      tag: "span.docx-field",
      priority: 60,
      // A flag that is false has no attribute in the HTML, so comparing with "true" also reads a
      // missing one as false. `parts` is not written there and falls back to null.
      getAttrs: (element) => ({
        ...readDataAttrs(element, ["fieldType", "instruction", "fieldKind"]),
        displayText: element.textContent,
        fldLock: element.dataset.fldLock === "true",
        dirty: element.dataset.dirty === "true",
      }),
    },
  ],
  // The serializer leaves out attributes that are null, which is why a false flag is turned into
  // null.
  toDOM(node) {
    const attrs = fieldAttrs(node);
    return [
      "span",
      {
        class: `docx-field docx-field-${attrs.fieldType.toLowerCase()}`,
        "data-field-type": attrs.fieldType,
        "data-instruction": attrs.instruction,
        "data-field-kind": attrs.fieldKind,
        "data-fld-lock": attrs.fldLock || null,
        "data-dirty": attrs.dirty || null,
        style: "outline: 1px solid rgba(200,200,200,0.4); padding: 0 1px; border-radius: 2px;",
      },
      attrs.displayText || placeholder(attrs),
    ];
  },
};

/** What stands for a field that has no result yet. */
function placeholder({ fieldType, instruction }: FieldAttrs): string {
  switch (fieldType) {
    case "PAGE":
      return "{page}";
    case "NUMPAGES":
      return "{pages}";
    case "DATE":
    case "TIME":
    case "CREATEDATE":
    case "SAVEDATE":
      return new Date().toLocaleDateString();
    case "MERGEFIELD":
      // ` MERGEFIELD  Name \* MERGEFORMAT` loses its keyword, then everything from the first
      // backslash on, and shows as «Name».
      return `«${instruction.replace(/^\s*MERGEFIELD\s+/i, "").replace(/\s*\\.*$/s, "")}»`;
    default:
      return `{${fieldType}}`;
  }
}

export const FieldExtension = createNodeExtension({
  name: "field",
  schemaNodeName: "field",
  nodeSpec: fieldNodeSpec,
});
