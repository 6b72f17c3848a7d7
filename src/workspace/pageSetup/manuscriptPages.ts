import type { Document } from "../../model/document";
import type { SectionProperties } from "../../model/section";
import { type PageSizePreset, presetFor } from "./pageSizePresets";

export type PageOrientation = "portrait" | "landscape";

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
export const readPages = ({ package: { document } }: Document): DocxPageInfo =>
  describePages(
    document.finalSectionProperties ?? {},
    document.content.some(
      (block) => block.type === "paragraph" && block.sectionProperties !== undefined,
    ),
  );

export function describePages(section: SectionProperties, multiSection: boolean): DocxPageInfo {
  const { pageWidth: widthTwips = null, pageHeight: heightTwips = null } = section;
  const isLying = widthTwips !== null && heightTwips !== null && widthTwips >= heightTwips;
  return {
    widthTwips,
    heightTwips,
    margins: {
      top: lengthOf(section.marginTop),
      right: lengthOf(section.marginRight),
      bottom: lengthOf(section.marginBottom),
      left: lengthOf(section.marginLeft),
      header: lengthOf(section.headerDistance),
      footer: lengthOf(section.footerDistance),
      gutter: lengthOf(section.gutter),
    },
    multiSection,
    presetId: presetFor(widthTwips, heightTwips),
    orientation: isLying ? "landscape" : "portrait",
  };
}

/** A margin below zero only says that the header may reach into the text. */
const lengthOf = (twips = -1) => (twips < 0 ? null : twips);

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
