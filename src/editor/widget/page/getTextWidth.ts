import { getMargins, getPageSize } from "../../../layout/paginate/pageGeometry";
import { getContentWidth } from "../../../layout/paginate/pageSections";
import type { SectionProperties } from "../../../model/section";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import type { OpenDocument } from "../OpenDocument";

/** Pixels between the margins of the page with the caret. */
export function getTextWidth(open: OpenDocument): number {
  const section = findSection(open);
  return getContentWidth({ pageSize: getPageSize(section), margins: getMargins(section) });
}

/** A section is described by its last paragraph, the last one by the document. */
function findSection({ getBodyView, getDocument }: OpenDocument): SectionProperties | undefined {
  const { doc, selection } = getBodyView()?.state ?? {};
  const last = doc?.content.content
    .slice(selection?.$from.index(0))
    .find(({ attrs }) => attrs.sectionProperties);
  if (last) return paragraphAttrs(last).sectionProperties ?? undefined;
  return getDocument().package.document.finalSectionProperties;
}
