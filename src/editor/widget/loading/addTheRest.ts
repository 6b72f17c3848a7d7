import { definedFields } from "../../../model/definedFields";
import type { Document, DocumentBody, RestOfDocument } from "../../../model/document";
import { buildSections } from "../../../model/read/buildSections";

/** The whole document. Its beginning stays as it is shown, since the author may have written on it already. */
export function addTheRest(
  { isBeginning, ...shown }: Document,
  { body, source, templateVariables }: RestOfDocument,
): Document {
  const content = [...shown.package.document.content, ...body.content];
  const document = definedFields<DocumentBody>({
    ...body,
    content,
    sections: buildSections(content, body.finalSectionProperties),
  });
  return { ...shown, package: { ...shown.package, document }, source, templateVariables };
}
