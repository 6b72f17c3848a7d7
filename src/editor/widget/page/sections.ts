import type { EditorView } from "prosemirror-view";
import type { BlockContent, Document } from "../../../model/document";
import type { SectionProperties } from "../../../model/section";
import { updateRecord } from "../../../model/updateRecord";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { sectionsOf } from "../../state/convert/sectionBreaks";

const sectionIn = (block: BlockContent) =>
  block.type === "paragraph" ? block.sectionProperties : undefined;

/** The document with other page setups; `change` gives back the same one where nothing is to change. */
export function changeSections(
  document: Document,
  change: (section: SectionProperties, index: number) => SectionProperties,
): Document {
  const { document: body } = document.package;
  let index = 0;
  const content = body.content.map((block) => {
    const section = sectionIn(block);
    return section && block.type === "paragraph"
      ? updateRecord(block, { sectionProperties: change(section, index++) })
      : block;
  });
  const finalSectionProperties = change(body.finalSectionProperties ?? {}, index);
  return {
    ...document,
    package: { ...document.package, document: { ...body, content, finalSectionProperties } },
  };
}

/** Takes the page setups of a document over into its text, where those of all sections but the last stand. */
export function showSections(view: EditorView, document: Document): void {
  const sections = sectionsOf(document).values();
  const { tr, doc } = view.state;
  doc.forEach((node, pos) => {
    if (!node.attrs.sectionProperties) return;
    const { value } = sections.next();
    if (value !== paragraphAttrs(node).sectionProperties) {
      tr.setNodeAttribute(pos, "sectionProperties", value);
    }
  });
  if (tr.docChanged) view.dispatch(tr);
}
