import { DocxArchive } from "../../docx/save/DocxArchive";
import { type PageSizePreset, presetFor } from "./pageSizePresets";
import { findSections, findTag, readNumber, setTags } from "./sectionProperties";

type PageOrientation = "portrait" | "landscape";

/** The page of a manuscript as its last section has it. Lengths are twips, null where none is given. */
export interface DocxPageInfo {
  widthTwips: number | null;
  heightTwips: number | null;
  margins: Readonly<Record<(typeof MARGINS)[number], number | null>>;
  multiSection: boolean;
  /** The preset that the size matches in either orientation. */
  presetId: string | null;
  orientation: PageOrientation;
}

const MARGINS = ["top", "right", "bottom", "left", "header", "footer", "gutter"] as const;

const NO_MARGINS: DocxPageInfo["margins"] = {
  top: null,
  right: null,
  bottom: null,
  left: null,
  header: null,
  footer: null,
  gutter: null,
};

/** What is known of a manuscript that cannot be read, or has not been read yet. */
export const UNKNOWN_PAGE: DocxPageInfo = {
  widthTwips: null,
  heightTwips: null,
  margins: NO_MARGINS,
  multiSection: false,
  presetId: null,
  orientation: "portrait",
};

/** Whole twips. */
export type PageMarginChoice = Readonly<Record<"top" | "right" | "bottom" | "left", number>>;

export interface PageGeometry {
  preset: PageSizePreset;
  orientation: PageOrientation;
  margins: PageMarginChoice;
}

type PageGeometryResult = { ok: true; buffer: ArrayBuffer } | { ok: false; reason: "multiSection" };

/** Fails only when the package holds a document part that cannot be unpacked. */
export async function getDocxPageSize(buffer: ArrayBuffer): Promise<DocxPageInfo> {
  const part = await findXml(buffer);
  return part ? readPageInfo(part.xml) : UNKNOWN_PAGE;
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
  const [section = "", ...others] = findSections(part?.xml ?? "");
  if (!part || others.length > 0) return { ok: false, reason: "multiSection" };
  const { gutter } = parsePgMar(findTag(section, "w:pgMar"));
  const xml = setTags(part.xml, [pgSzTagFor(geometry), pgMarTagFor(geometry, gutter ?? 0)]);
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

function readPageInfo(documentXml: string): DocxPageInfo {
  const sections = findSections(documentXml);
  const last = sections.at(-1) ?? "";
  const { widthTwips, heightTwips } = parsePgSz(findTag(last, "w:pgSz"));
  const isLying = widthTwips !== null && heightTwips !== null && widthTwips >= heightTwips;
  return {
    widthTwips,
    heightTwips,
    margins: parsePgMar(findTag(last, "w:pgMar")),
    multiSection: sections.length > 1,
    presetId: presetFor(widthTwips, heightTwips),
    orientation: isLying ? "landscape" : "portrait",
  };
}

const parsePgSz = (tag: string) => ({
  widthTwips: readNumber(tag, "w:w"),
  heightTwips: readNumber(tag, "w:h"),
});

const parsePgMar = (tag: string): DocxPageInfo["margins"] => ({
  ...NO_MARGINS,
  ...Object.fromEntries(MARGINS.map((name) => [name, readNumber(tag, `w:${name}`)])),
});

function pgSzTagFor({ preset, orientation }: PageGeometry): string {
  const upright = [preset.widthTwips, preset.heightTwips];
  const [width, height] = orientation === "landscape" ? upright.reverse() : upright;
  return `<w:pgSz w:w="${width}" w:h="${height}" w:orient="${orientation}"/>`;
}

/** The room for the binding is none of the author's four margins, and stays. */
const pgMarTagFor = (
  { margins: { top, right, bottom, left } }: PageGeometry,
  gutter: number,
): string =>
  `<w:pgMar w:top="${top}" w:right="${right}" w:bottom="${bottom}" w:left="${left}"` +
  ` w:header="720" w:footer="720" w:gutter="${gutter}"/>`;
