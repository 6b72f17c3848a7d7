import type { BlockContent, Document, HeaderFooter } from "../../../model/document";
import type { SectionProperties } from "../../../model/section";
import type { HeaderFooterArea } from "../../paged/pipeline/PagedEditorProps";
import { sectionsOf } from "../../state/convert/sectionBreaks";
import { changeSections } from "../page/sections";

// The editor shows and changes the default header and footer of the last section. A section that names none
// has that of the one before it.

const FIELDS = {
  header: { contents: "headers", references: "headerReferences" },
  footer: { contents: "footers", references: "footerReferences" },
} as const;

const idIn = (section: SectionProperties, area: HeaderFooterArea) =>
  section[FIELDS[area].references]?.find(({ type }) => type === "default")?.rId;

const findId = (document: Document, area: HeaderFooterArea): string | undefined => {
  const section = sectionsOf(document).findLast((one) => idIn(one, area) !== undefined);
  return section && idIn(section, area);
};

export function findHeaderFooter(document: Document, area: HeaderFooterArea): HeaderFooter | null {
  const id = findId(document, area);
  return (id !== undefined && document.package[FIELDS[area].contents]?.get(id)) || null;
}

/** What the author sees where there is none yet. It comes into the document with its first letter. */
export const EMPTY_HEADER_FOOTER: Readonly<Record<HeaderFooterArea, HeaderFooter>> = {
  header: emptyOne("header"),
  footer: emptyOne("footer"),
};

function emptyOne(type: HeaderFooterArea): HeaderFooter {
  return { type, hdrFtrType: "default", content: [{ type: "paragraph", content: [] }] };
}

/** Without `blocks` it keeps its text, and is a new version all the same. A new one is for all sections. */
export function changeHeaderFooter(
  document: Document,
  area: HeaderFooterArea,
  blocks?: readonly BlockContent[],
): Document {
  const { contents, references } = FIELDS[area];
  const record = findHeaderFooter(document, area);
  if (!record && !blocks) return document;
  const changed = { ...(record ?? EMPTY_HEADER_FOOTER[area]), ...(blocks && { content: blocks }) };
  const id = findId(document, area) ?? `rId_new_${area}`; // the writer gives it one that fits the package
  const referring = record
    ? document
    : changeSections(document, (section, index) => {
        if (index > 0) return section;
        const others = section[references]?.filter(({ type }) => type !== "default") ?? [];
        return { ...section, [references]: [...others, { type: "default", rId: id }] };
      });
  return withContents(referring, area, new Map(document.package[contents]).set(id, changed));
}

export function removeHeaderFooter(document: Document, area: HeaderFooterArea): Document {
  const id = findId(document, area);
  if (id === undefined) return document;
  const { contents, references } = FIELDS[area];
  const remaining = new Map(document.package[contents]);
  remaining.delete(id);
  const unreferred = changeSections(document, (section) =>
    section[references]?.some(({ rId }) => rId === id)
      ? { ...section, [references]: section[references].filter(({ rId }) => rId !== id) }
      : section,
  );
  return withContents(unreferred, area, remaining);
}

const withContents = (
  document: Document,
  area: HeaderFooterArea,
  contents: ReadonlyMap<string, HeaderFooter>,
): Document => ({
  ...document,
  package: { ...document.package, [FIELDS[area].contents]: contents },
});
