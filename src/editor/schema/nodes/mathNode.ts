/*
 * Holds an equation as an inline unit that carries both its XML and a plain text version. The text
 * is what the span shows, while the XML travels in a data attribute. When HTML is read back, the
 * XML is kept only if it passes `checkedEquation`; the text is kept either way.
 */
import type { NodeSpec } from "prosemirror-model";
import { parseXmlDocument } from "../../../model/read/xml";
import { createNodeExtension } from "../base/extension";
import { type MathAttrs, mathAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";

const mathNodeSpec: NodeSpec = {
  inline: true,
  group: "inline",
  atom: true,
  selectable: false,
  attrs: specAttrs<MathAttrs>({ display: "inline", ommlXml: "", plainText: "" }),
  parseDOM: [
    {
      tag: "span.docx-math",
      priority: 60,
      getAttrs: (element) => ({
        ...readDataAttrs(element, ["display"]),
        plainText: element.textContent,
        ommlXml: checkedEquation(element.dataset.ommlXml),
      }),
    },
  ],
  toDOM(node) {
    const { display, ommlXml, plainText } = mathAttrs(node);
    return [
      "span",
      {
        class: `docx-math docx-math-${display}`,
        "data-display": display,
        "data-omml-xml": ommlXml,
        style: MATH_STYLE,
      },
      plainText || "[equation]",
    ];
  },
};

const MATH_STYLE = [
  "font-style: italic",
  'font-family: "Cambria Math", "Latin Modern Math", serif',
  "background: rgba(200,200,255,0.1)",
  "padding: 0 2px",
  "border-radius: 2px",
].join("; ");

/** The text goes into the saved file as it is: pasted text that is no equation would break it. */
function checkedEquation(xml: string | undefined): string {
  const element = xml ? parseXmlDocument(xml) : undefined;
  // One equation element has to span the whole string, with nothing before or after it.
  // `<m:oMath/>` has 10 characters and passes; with a trailing space the element ends at 10 of 11
  // and the result is empty. The prefix does not matter, since the local name is compared.
  const isEquation =
    element?.start === 0 && element.end === xml?.length && /^oMath(Para)?$/.test(element.localName);
  return isEquation && xml ? xml : "";
}

export const MathExtension = createNodeExtension({
  name: "math",
  schemaNodeName: "math",
  nodeSpec: mathNodeSpec,
});
