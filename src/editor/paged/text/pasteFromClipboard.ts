import type { EditorView } from "prosemirror-view";
import { isCopiedText } from "../../schema/clipboard";
import { insertPlainText } from "./insertPlainText";

/**
 * Puts what was copied in place of the selection. Text from a manuscript comes as it was; from elsewhere it brings
 * its emphasis, which is part of the words, but no looks.
 */
export function pasteFromClipboard(
  view: EditorView,
  { html, text }: Readonly<{ html: string; text: string }>,
): void {
  if (html) view.pasteHTML(isCopiedText(html) ? html : withEmphasisOnly(html));
  else {
    const transaction = insertPlainText(view.state, text);
    view.dispatch(transaction.setMeta("paste", true).setMeta("uiEvent", "paste"));
  }
}

const EMPHASIS = ["font-style", "font-weight", "text-decoration-line", "vertical-align"];
/** Where links lead, the shape of tables, and pictures. */
const CONTENT_ATTRIBUTES = new Set(["href", "colspan", "rowspan", "src", "alt"]);

function withEmphasisOnly(html: string): string {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  for (const element of body.querySelectorAll<HTMLElement>("*")) {
    // Word processors write an empty paragraph so.
    if (element.textContent === "\u00a0") element.textContent = "";
    const styles = EMPHASIS.map((name) => [name, element.style?.getPropertyValue(name)] as const);
    for (const { name } of [...element.attributes]) {
      if (!CONTENT_ATTRIBUTES.has(name)) element.removeAttribute(name);
    }
    for (const [name, value] of styles) if (value) element.style.setProperty(name, value);
  }
  return body.innerHTML;
}
