import type { Document } from "../../model/document";
import type { SectionProperties } from "../../model/section";
import { type PageSizePreset, presetFor } from "./pageSizePresets";

type PageOrientation = "portrait" | "landscape";

/** The page of a manuscript as its last section has it. Lengths are twips, null where none is given. */
export interface DocxPageInfo {
  widthTwips: number | null;
  heightTwips: number | null;
  margins: Readonly<
    Record<"top" | "right" | "bottom" | "left" | "header" | "footer" | "gutter", number | null>
  >;
  multiSection: boolean;
  /** The preset that the size matches in either orientation. */
  presetId: string | null;
  orientation: PageOrientation;
}

/** Whole twips. */
export type PageMarginChoice = Readonly<Record<"top" | "right" | "bottom" | "left", number>>;

export interface PageGeometry {
  preset: PageSizePreset;
  orientation: PageOrientation;
  margins: PageMarginChoice;
}

/** The pages of an open manuscript. */
export function readPages({ package: { document } }: Document): DocxPageInfo {
  const section = document.finalSectionProperties ?? {};
  const { pageWidth: widthTwips = null, pageHeight: heightTwips = null } = section;
  const isLying = widthTwips !== null && heightTwips !== null && widthTwips >= heightTwips;
  return {
    widthTwips,
    heightTwips,
    margins: {
      top: section.marginTop ?? null,
      right: section.marginRight ?? null,
      bottom: section.marginBottom ?? null,
      left: section.marginLeft ?? null,
      header: section.headerDistance ?? null,
      footer: section.footerDistance ?? null,
      gutter: section.gutter ?? null,
    },
    multiSection: document.content.some(
      (block) => block.type === "paragraph" && block.sectionProperties !== undefined,
    ),
    presetId: presetFor(widthTwips, heightTwips),
    orientation: isLying ? "landscape" : "portrait",
  };
}

/** In twips; the file has to name it. */
const DEFAULT_HEADER_DISTANCE = 720;

/** What a section says of the chosen pages. What the author did not choose stays as it is. */
export function toSection(
  { preset, orientation, margins }: PageGeometry,
  { margins: before }: DocxPageInfo,
): SectionProperties {
  const { widthTwips, heightTwips } = preset;
  const isLying = orientation === "landscape";
  return {
    pageWidth: isLying ? heightTwips : widthTwips,
    pageHeight: isLying ? widthTwips : heightTwips,
    orientation,
    marginTop: margins.top,
    marginRight: margins.right,
    marginBottom: margins.bottom,
    marginLeft: margins.left,
    headerDistance: before.header ?? DEFAULT_HEADER_DISTANCE,
    footerDistance: before.footer ?? DEFAULT_HEADER_DISTANCE,
    gutter: before.gutter ?? 0,
  };
}
