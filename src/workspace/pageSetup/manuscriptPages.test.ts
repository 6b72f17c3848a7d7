/*
 * Checks how a manuscript's page is read and how a chosen page becomes section properties. The
 * table sends bare sizes through readPages and formatPageSize and compares one line of text; the
 * last test hands what readPages found on to toSection.
 */
import { expect, test } from "vitest";
import type { BlockContent, Document } from "../../model/document";
import type { SectionProperties } from "../../model/section";
import { formatPageSize } from "./formatPageSize";
import { readPages, toSection } from "./manuscriptPages";
import { PAGE_SIZE_PRESETS } from "./pageSizePresets";

const manuscript = (finalSectionProperties: SectionProperties, ...content: BlockContent[]) =>
  ({ package: { document: { content, finalSectionProperties } } }) as unknown as Document;
const size = (pageWidth: number, pageHeight: number) => ({ pageWidth, pageHeight });
/**
 * Section properties on a paragraph, even empty ones, end a section, so the final section is then
 * a second one.
 */
const endOfSection: BlockContent = { type: "paragraph", content: [], sectionProperties: {} };

// Presets match exactly: 11907 × 16839 is one twip over A4 each way, so its id is null though the
// millimetres round to 210 × 297.
test.each([
  ["US Letter", size(12240, 15840), "letter portrait 8.5 × 11 in (215.9 × 279.4 mm)"],
  ["US Letter, lying", size(15840, 12240), "letter landscape 11 × 8.5 in (279.4 × 215.9 mm)"],
  ["nearly A4", size(11907, 16839), "null portrait 8.27 × 11.69 in (210 × 297 mm)"],
  ["a square", size(12240, 12240), "null landscape 8.5 × 8.5 in (215.9 × 215.9 mm)"],
  ["a page without height", { pageWidth: 12240 }, "null portrait null"],
])("reads %s", (_what, section, expected) => {
  const { presetId, orientation, widthTwips, heightTwips } = readPages(manuscript(section));
  const shown = formatPageSize(widthTwips, heightTwips);
  expect(`${presetId} ${orientation} ${shown}`).toBe(expected);
});

test("a page is chosen for a manuscript of one section, and leaves what is no part of the choice", () => {
  expect(readPages(manuscript({}, endOfSection)).multiSection).toBe(true);
  // The margin of 9 has to give way to 1, and the missing footer distance becomes 720.
  const before = readPages(manuscript({ marginTop: 9, headerDistance: 500, gutter: 360 }));
  expect(before.multiSection).toBe(false);
  const margins = { top: 1, right: 2, bottom: 3, left: 4 };
  const a5 = PAGE_SIZE_PRESETS[2]!;
  expect(toSection({ preset: a5, orientation: "landscape", margins }, before)).toEqual({
    pageWidth: 11906,
    pageHeight: 8391,
    orientation: "landscape",
    marginTop: 1,
    marginRight: 2,
    marginBottom: 3,
    marginLeft: 4,
    headerDistance: 500,
    footerDistance: 720,
    gutter: 360,
  });
});
