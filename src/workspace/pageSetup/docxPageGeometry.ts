import { DocxArchive } from "../../docx/save/DocxArchive";
import { childOrderOf, elementName } from "../../docx/write/childOrder";
import { serializePageMargins } from "../../docx/write/serializeSectionProperties";
import { elementOfAttributes } from "../../docx/write/xmlText";
import { parseSectionProperties } from "../../model/read/parseSectionProperties";
import { getChildElements, readElementAt } from "../../model/read/xml";
import { type DocxPageInfo, describePages, type PageGeometry, toSection } from "./manuscriptPages";

// The pages of a manuscript that is not open. Only the text of its section is looked at: all else
// stays as it is written.

/** What is known of a file that cannot be read. */
export const UNKNOWN_PAGE = describePages({}, false);

type PageGeometryResult = { ok: true; buffer: ArrayBuffer } | { ok: false; reason: "multiSection" };

/** Fails only when the package holds a document part that cannot be unpacked. */
export async function getDocxPageSize(buffer: ArrayBuffer): Promise<DocxPageInfo> {
  const part = await findXml(buffer);
  const sections = part ? findSections(part.xml) : [];
  return describePages(parseSectionProperties(sections.at(-1)?.element), sections.length > 1);
}

/**
 * The same manuscript with another page size and other margins; the very same bytes when it has them
 * already. Sections may differ on purpose, so a manuscript with several is left alone.
 */
export async function setDocxPageGeometry(
  buffer: ArrayBuffer,
  geometry: PageGeometry,
): Promise<PageGeometryResult> {
  const part = await findXml(buffer);
  const sections = part ? findSections(part.xml) : [];
  if (!part || sections.length > 1) return { ok: false, reason: "multiSection" };
  const xml = setPage(part.xml, sections[0], geometry);
  if (xml === part.xml) return { ok: true, buffer };
  part.archive.write(part.path, xml);
  return { ok: true, buffer: await part.archive.toBuffer(COMPRESSION_LEVEL) };
}

const COMPRESSION_LEVEL = 6;

/** The document part, or null when the bytes are no package or hold none. */
async function findXml(buffer: ArrayBuffer) {
  const archive = await DocxArchive.open(buffer).catch(() => null);
  const path = archive?.find("word/document.xml") ?? archive?.find("word/document2.xml");
  const xml = path && (await archive?.read(path));
  return archive && path && xml !== undefined ? { archive, path, xml } : null;
}

type Section = ReturnType<typeof findSections>[number];

/** The properties of all sections. Those from before a tracked change lie within others, and don't count. */
function findSections(xml: string) {
  let end = 0;
  return Array.from(xml.matchAll(/<w:sectPr[\s/>]/g)).flatMap(({ index: start }) => {
    const element = start < end ? undefined : readElementAt(xml, start);
    if (!element) return [];
    end = start + element.end;
    return { element, start, end };
  });
}

function setPage(xml: string, section: Section | undefined, geometry: PageGeometry): string {
  const bodyEnd = xml.lastIndexOf("</w:body>");
  if (bodyEnd < 0) throw new Error("The document part has no body");
  const { start, end } = section ?? { start: bodyEnd, end: bodyEnd };
  const before = xml.slice(start, end) || "<w:sectPr/>";
  const page = toSection(geometry, UNKNOWN_PAGE);
  const size = elementOfAttributes("w:pgSz", {
    "w:w": page.pageWidth,
    "w:h": page.pageHeight,
    "w:orient": page.orientation,
  });
  const after = [size, serializePageMargins(page)].reduce(
    setChild,
    before.replace(/\/>$/, "></w:sectPr>"),
  );
  return xml.slice(0, start) + after + xml.slice(end);
}

/** In place of the child with the same name, or where the file format wants it. */
function setChild(section: string, child: string): string {
  const element = readElementAt(section, 0);
  const children = getChildElements(element);
  const order = childOrderOf("w:sectPr");
  const rank = order.indexOf(elementName(child));
  const old = children.find(({ name }) => name === order[rank]);
  const next = children.find(({ name }) => order.indexOf(name) > rank);
  const start = old?.start ?? next?.start ?? element?.contentEnd;
  return section.slice(0, start) + child + section.slice(old?.end ?? start);
}
