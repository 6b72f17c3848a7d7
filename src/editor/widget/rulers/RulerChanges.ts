import type { Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { SectionProperties } from "../../../model/section";
import type { EditorCommand } from "../../schema/base/extension";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { DEFAULT_MARGIN_TWIPS } from "../../ui/rulers/rulerScale";
import type { OpenDocument } from "../OpenDocument";
import { changeLastSection } from "../page/changeLastSection";
import { getCaretSection } from "../page/getCaretSection";

type MarginName = "marginLeft" | "marginRight" | "marginTop" | "marginBottom";

/** Takes over what is dragged on a ruler. One undo takes back a whole drag. */
export class RulerChanges {
  private drag = { hasChangedPages: false };

  constructor(private readonly openDocument: OpenDocument) {}

  /** To be called for each press on the ruler. */
  beginDrag = () => {
    this.drag = { hasChangedPages: false };
  };

  /** Of the selected paragraphs. */
  changeParagraphs(command: EditorCommand): void {
    const view = this.openDocument.getActiveEditorView();
    if (view && !this.openDocument.props.readOnly)
      command(view.state, (tr) => this.dispatch(view, tr), view);
  }

  /** Of the section with the caret, and of all others that had the same one. */
  changeMargin(name: MarginName, twips: number): void {
    const { openDocument, drag } = this;
    const view = openDocument.getBodyView();
    if (!view || openDocument.props.readOnly || !openDocument.isWhole) return;
    const marginOf = (section: SectionProperties | null | undefined) =>
      section?.[name] ?? DEFAULT_MARGIN_TWIPS;
    const before = marginOf(getCaretSection(openDocument));
    if (twips === before) return;
    if (!drag.hasChangedPages) openDocument.beginStep();
    const { tr, doc } = view.state;
    doc.forEach((node, pos) => {
      if (!node.attrs.sectionProperties) return;
      const { sectionProperties: section } = paragraphAttrs(node);
      if (marginOf(section) !== before) return;
      tr.setNodeAttribute(pos, "sectionProperties", { ...section, [name]: twips });
    });
    if (tr.docChanged) this.dispatch(view, tr);
    const document = tr.docChanged ? openDocument.getNewestDocument() : openDocument.getDocument();
    const isLast = marginOf(document.package.document.finalSectionProperties) === before;
    const changed = isLast ? changeLastSection(document, { [name]: twips }) : document;
    if (drag.hasChangedPages) openDocument.history.amend(changed);
    else openDocument.history.push(changed);
    drag.hasChangedPages = true;
    openDocument.props.onChange?.(changed);
  }

  /** The text's history takes transactions of one "composition" for one step. */
  private dispatch(view: EditorView, tr: Transaction): void {
    view.dispatch(tr.setMeta("composition", this.drag));
  }
}
