import { type DOMOutputSpec, DOMSerializer, type Mark, type Node } from "prosemirror-model";
import type { DirectEditorProps } from "prosemirror-view";
import { DEFAULT_FONT_SIZE } from "../../../layout/flow/flowBlock";
import { WIDTH_TOLERANCE } from "../../../layout/measure/LineBuilder";
import { DEFAULT_FONT_FAMILY } from "../../../layout/measure/textMetrics";
import { resolveFontFamily } from "../../schema/marks/fontMapping";
import { showFont } from "../../schema/marks/showFont";
import { headingLevel } from "../../schema/paragraphs/headings";

// A screen reader reads the text that is edited, line by line. So its lines must break where the painted
// ones do, and its elements say what the pages show by their looks.

/** Text that names no font has that of the pages, and lines may run as far over their edge. */
export const READABLE_STYLE = [
  `font: ${DEFAULT_FONT_SIZE}pt ${resolveFontFamily(DEFAULT_FONT_FAMILY).cssFallback}`,
  "font-kerning: none",
  `margin-right: -${WIDTH_TOLERANCE}px`,
].join("; ");

export function renderParagraph(node: Node) {
  const element = render(node.type.spec.toDOM?.(node));
  const level = headingLevel(node);
  if (level !== null) {
    element.dom.role = "heading";
    element.dom.ariaLevel = `${level + 1}`;
  }
  return element;
}

export const readableMarks: DirectEditorProps["markViews"] = {
  insertion: renderChange,
  deletion: renderChange,
  fontFamily: showFont,
};

function renderChange(mark: Mark, _view: unknown, isInline: boolean) {
  const element = render(mark.type.spec.toDOM?.(mark, isInline));
  element.dom.role = mark.type.name;
  return element;
}

function render(description: DOMOutputSpec = ["span", 0]) {
  const { dom, contentDOM } = DOMSerializer.renderSpec(document, description);
  return { dom: dom as HTMLElement, contentDOM };
}
