/*
 * Keeps an embedded object in the text as a selectable inline unit with a name, a size and its
 * XML. Its span has no content of its own.
 */
import type { NodeSpec } from "prosemirror-model";
import type { EmbeddedObject } from "../../../model/embeddedObject";
import { createNodeExtension } from "../base/extension";
import { objectAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";

const objectNodeSpec: NodeSpec = {
  inline: true,
  group: "inline",
  atom: true,
  selectable: true,
  attrs: specAttrs<EmbeddedObject>({ name: "", width: 0, height: 0, xml: "" }),
  parseDOM: [
    {
      tag: "span.docx-object",
      priority: 60,
      getAttrs: (element) => readDataAttrs(element, ["name", "xml"], ["width", "height"]),
    },
  ],
  toDOM(node) {
    const { name, width, height, xml } = objectAttrs(node);
    // A size of 0 is written as "0" and not left out.
    const data = { "data-name": name, "data-width": width, "data-height": height, "data-xml": xml };
    return ["span", { class: "docx-object", ...data }];
  },
};

export const ObjectExtension = createNodeExtension({
  name: "object",
  schemaNodeName: "object",
  nodeSpec: objectNodeSpec,
});
