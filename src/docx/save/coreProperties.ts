import { escapeXml } from "../write/xmlText";

export type CorePropertyOptions = Readonly<{ updateModifiedDate: boolean; modifiedBy?: string }>;

/** The core properties part, saved now and by `modifiedBy`. All else in it stays. */
export function updateCoreProperties(
  text: string,
  { updateModifiedDate, modifiedBy }: CorePropertyOptions,
): string {
  let updated = text;
  if (updateModifiedDate) {
    const element = `<dcterms:modified${declarations(text)} xsi:type="dcterms:W3CDTF">${new Date().toISOString()}</dcterms:modified>`;
    updated = updated.includes("<dcterms:modified")
      ? updated.replace(
          /<dcterms:modified(\s[^>]*)?(?<!\/)>[^<]*<\/dcterms:modified>/,
          () => element,
        )
      : insertAtEnd(updated, element);
  }
  if (modifiedBy) {
    const element = `<cp:lastModifiedBy>${escapeXml(modifiedBy)}</cp:lastModifiedBy>`;
    updated = updated.includes("<cp:lastModifiedBy")
      ? updated.replace(/<cp:lastModifiedBy>[^<]*<\/cp:lastModifiedBy>/, () => element)
      : insertAtEnd(updated, element);
  }
  return updated;
}

const insertAtEnd = (text: string, element: string) =>
  text.replace("</cp:coreProperties>", (end) => element + end);

const NAMESPACES = {
  dcterms: "http://purl.org/dc/terms/",
  xsi: "http://www.w3.org/2001/XMLSchema-instance",
};

/** Of the prefixes that the date needs and the part lacks. */
const declarations = (text: string) =>
  Object.entries(NAMESPACES)
    .filter(([prefix]) => !text.includes(`xmlns:${prefix}=`))
    .map(([prefix, namespace]) => ` xmlns:${prefix}="${namespace}"`)
    .join("");
