import type { BlockContent, Document, HeaderFooter } from "../../../model/document";
import type { SectionProperties } from "../../../model/section";
import type { HeaderFooterArea } from "../../paged/pipeline/PagedEditorProps";
import { changeLastSection } from "../page/changeLastSection";

// Of all headers and footers, the editor shows and changes the default ones of the last section.

const FIELDS = {
  header: { contents: "headers", references: "headerReferences" },
  footer: { contents: "footers", references: "footerReferences" },
} as const;

const findId = (section: SectionProperties | undefined, area: HeaderFooterArea) =>
  section?.[FIELDS[area].references]?.find(({ type }) => type === "default")?.rId;

export function findHeaderFooter(document: Document, area: HeaderFooterArea): HeaderFooter | null {
  const id = findId(document.package.document.finalSectionProperties, area);
  return (id !== undefined && document.package[FIELDS[area].contents]?.get(id)) || null;
}

/** The document with an empty one; null when it has no page setup that could name it. */
export function addHeaderFooter(document: Document, area: HeaderFooterArea): Document | null {
  const section = document.package.document.finalSectionProperties;
  if (!section) return null;
  const { contents, references } = FIELDS[area];
  const id = `rId_new_${area}`; // the writer gives it one that fits the package
  const record: HeaderFooter = {
    type: area,
    hdrFtrType: "default",
    content: [{ type: "paragraph", content: [] }],
  };
  const others = section[references]?.filter(({ type }) => type !== "default") ?? [];
  const referring = changeLastSection(document, {
    [references]: [...others, { type: "default", rId: id }],
  });
  return withContents(referring, area, new Map(document.package[contents]).set(id, record));
}

/** Without `blocks` it keeps its text, and is a new version all the same. */
export function changeHeaderFooter(
  document: Document,
  area: HeaderFooterArea,
  blocks?: readonly BlockContent[],
): Document {
  const id = findId(document.package.document.finalSectionProperties, area);
  const record = findHeaderFooter(document, area);
  if (id === undefined || !record) return document;
  const changed = blocks ? { ...record, content: blocks } : record;
  return withContents(
    document,
    area,
    new Map(document.package[FIELDS[area].contents]).set(id, changed),
  );
}

export function removeHeaderFooter(document: Document, area: HeaderFooterArea): Document {
  const section = document.package.document.finalSectionProperties;
  const id = findId(section, area);
  if (id === undefined) return document;
  const { contents, references } = FIELDS[area];
  const remaining = new Map(document.package[contents]);
  remaining.delete(id);
  const unreferred = changeLastSection(document, {
    [references]: section?.[references]?.filter(({ rId }) => rId !== id),
  });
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
