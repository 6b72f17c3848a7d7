import { findElements } from "../../model/read/findElements";
import { escapeXml } from "../write/xmlText";
import { appendText, findRootTag } from "./partText";
import { replaceStretches } from "./replaceStretches";

export type CorePropertyOptions = Readonly<{ updateModifiedDate: boolean; modifiedBy?: string }>;

/** The core properties part, saved now and by `modifiedBy`. All else in it stays. */
export function updateCoreProperties(
  text: string,
  { updateModifiedDate, modifiedBy }: CorePropertyOptions,
): string {
  let updated = text;
  if (updateModifiedDate) {
    const element = `<dcterms:modified${declarations(text)} xsi:type="dcterms:W3CDTF">${new Date().toISOString()}</dcterms:modified>`;
    updated = setProperty(updated, "dcterms:modified", element);
  }
  if (modifiedBy) {
    const element = `<cp:lastModifiedBy>${escapeXml(modifiedBy)}</cp:lastModifiedBy>`;
    updated = setProperty(updated, "cp:lastModifiedBy", element);
  }
  return updated;
}

/** In the place of the old one, else at the end. One without an end tag stays. */
function setProperty(text: string, name: string, xml: string): string {
  const old = findElements(text, new RegExp(name));
  if (old.length === 0) {
    return findRootTag(text).name === "cp:coreProperties" ? appendText(text, xml) : text;
  }
  const place = old.find(({ contentStart, end }) => contentStart < end);
  return place ? replaceStretches(text, [{ start: place.start, end: place.end, xml }]) : text;
}

const NAMESPACES = {
  dcterms: "http://purl.org/dc/terms/",
  xsi: "http://www.w3.org/2001/XMLSchema-instance",
};

/** Of the prefixes that the date needs and the part lacks. */
function declarations(text: string): string {
  const { tag } = findRootTag(text);
  return Object.entries(NAMESPACES)
    .filter(([prefix]) => !tag.includes(`xmlns:${prefix}=`))
    .map(([prefix, namespace]) => ` xmlns:${prefix}="${namespace}"`)
    .join("");
}
