/*
 * Tests reading and writing the page geometry on small packages made in memory. Bodies are put
 * together from the string helpers, packed, changed, unpacked again and compared as exact text.
 * The place of the new tags and the untouched neighbours are therefore checked as strictly as the
 * numbers.
 */
import { expect, test } from "vitest";
import { makeDocx, makePackage } from "../../model/read/docxFixture";
import { unzipDocx } from "../../model/read/docxPackage";
import { getDocxPageSize, setDocxPageGeometry, UNKNOWN_PAGE } from "./docxPageGeometry";
import type { PageGeometry } from "./manuscriptPages";
import { PAGE_SIZE_PRESETS } from "./pageSizePresets";

const size = (width: number, height: number) => `<w:pgSz w:w="${width}" w:h="${height}"/>`;
/**
 * The attribute shows whether a section that is rewritten keeps its own attributes.
 */
const section = (content: string) => `<w:sectPr w:rsidR="00A1">${content}</w:sectPr>`;
/** The record of a tracked change, with the properties of before. */
const change = (content: string) =>
  `<w:sectPrChange w:id="7" w:author="Ada"><w:sectPr>${content}</w:sectPr></w:sectPrChange>`;

/**
 * What stands between the body tags, across line breaks too; undefined when there is no body.
 */
const bodyOf = async (buffer: ArrayBuffer) =>
  /<w:body>(.*)<\/w:body>/s.exec((await unzipDocx(buffer)).documentXml ?? "")?.[1];

// In the second case the 1 by 2 of the tracked change must not be taken for the page, which is
// 8391 by 11906. In the third the empty section gives no size but still counts as a section.
test.each([
  ["a page", section(size(12240, 15840)), "letter"],
  ["a changed page", section(size(8391, 11906) + change(size(1, 2))), "a5"],
  ["the last of two sections", `<w:sectPr/>${section(size(8640, 12960))}`, "trade-6x9 of several"],
])("reads %s", async (_what, body, expected) => {
  const { presetId, multiSection } = await getDocxPageSize((await makeDocx(body)).buffer);
  // Preset and section count are joined into one string, so a wrong multiSection fails the case as
  // well.
  expect(presetId + (multiSection ? " of several" : "")).toBe(expected);
});

test("a margin that is no plain number is unknown, and so is all of what is no package", async () => {
  // "-20" has a sign and is read as null, not as 20, while "0" is a number and must not pass for a
  // missing one.
  const margins = section('<w:pgMar w:top="-20" w:left="1134" w:header="0"/>');
  expect((await getDocxPageSize((await makeDocx(margins)).buffer)).margins).toEqual({
    ...UNKNOWN_PAGE.margins,
    left: 1134,
    header: 0,
  });
  // Bytes that are no package must not make either function throw: one answers the unknown page,
  // the other a refusal.
  const noPackage = new TextEncoder().encode("Once upon a time").buffer;
  expect(await getDocxPageSize(noPackage)).toEqual(UNKNOWN_PAGE);
  expect(await setDocxPageGeometry(noPackage, A5_LYING)).toMatchObject({ ok: false });
});

/**
 * Landscape swaps the sides of the preset: 8391 by 11906 is written as 11906 by 8391. The four
 * margins differ, so that two mixed up would show. The test above can use this constant because
 * test bodies run after the module has loaded.
 */
const A5_LYING: PageGeometry = {
  preset: PAGE_SIZE_PRESETS[2]!,
  orientation: "landscape",
  margins: { top: 1, right: 2, bottom: 3, left: 4 },
};
/**
 * Header and footer are written as 720 each time; the gutter is 0 because none of the sections
 * below has one.
 */
const NEW_TAGS =
  '<w:pgSz w:w="11906" w:h="8391" w:orient="landscape"/>' +
  '<w:pgMar w:top="1" w:right="2" w:bottom="3" w:left="4" w:header="720" w:footer="720" w:gutter="0"/>';
const HEADER = '<w:headerReference r:id="rId1"/>';
/**
 * In a replacement string `$&` stands for the whole match, so these columns would come out garbled
 * if the section were put back as such a string instead of by a function.
 */
const COLUMNS = '<w:cols w:num="2"><w:col w:w="$&amp;1"/></w:cols>';
const PARAGRAPH = "<w:p><w:r><w:t>Text</w:t></w:r></w:p>";

// Covers replacing tags, also one written as an empty pair, and inserting them where they are
// missing. New tags belong after the header reference, before the columns and before the tracked
// change, whose own old size must survive.
test.each([
  [
    "in place of the old ones",
    section(`${size(1, 2)}<w:pgMar w:top="9"></w:pgMar>${COLUMNS}`),
    section(NEW_TAGS + COLUMNS),
  ],
  ["between their neighbours", section(HEADER + COLUMNS), section(HEADER + NEW_TAGS + COLUMNS)],
  [
    "before a tracked change, which stays",
    section(change(size(1, 2))),
    section(NEW_TAGS + change(size(1, 2))),
  ],
  [
    "into a section without content",
    `${PARAGRAPH}<w:sectPr/>`,
    `${PARAGRAPH}<w:sectPr>${NEW_TAGS}</w:sectPr>`,
  ],
  [
    "into a manuscript without a section",
    PARAGRAPH,
    `${PARAGRAPH}<w:sectPr>${NEW_TAGS}</w:sectPr>`,
  ],
])("writes the page %s", async (_where, body, expected) => {
  const result = await setDocxPageGeometry((await makeDocx(body)).buffer, A5_LYING);
  if (!result.ok) throw new Error(result.reason);
  expect(await bodyOf(result.buffer)).toBe(expected);
  // toBe compares identity: a second run with the same geometry has to answer the very buffer it
  // was given, not an equal copy.
  const again = await setDocxPageGeometry(result.buffer, A5_LYING);
  expect(again.ok && again.buffer, "nothing left to do").toBe(result.buffer);
});

test("several sections are left alone, and other parts stay as they are", async () => {
  // The two sections are alike, and still refused: their number decides, not whether they differ.
  const several = await makeDocx(section(size(1, 2)) + section(size(1, 2)));
  expect(await setDocxPageGeometry(several.buffer, A5_LYING)).toEqual({
    ok: false,
    reason: "multiSection",
  });

  // The document part goes by its second possible name here, and has to be found and written back
  // under it.
  const parts = {
    "_rels/.rels":
      '<Relationships><Relationship Id="a" Type="/officeDocument" Target="word/document2.xml"/></Relationships>',
    "word/document2.xml": `<w:body>${section("")}</w:body>`,
    "word/styles.xml": "<a/>",
  };
  const result = await setDocxPageGeometry((await makePackage(parts)).buffer, A5_LYING);
  const { allXml } = await unzipDocx((result as { buffer: ArrayBuffer }).buffer);
  // All the parts are compared at once, so none may be added, lost or altered besides the document
  // part.
  expect(Object.fromEntries(allXml)).toEqual({
    ...parts,
    "word/document2.xml": `<w:body>${section(NEW_TAGS)}</w:body>`,
  });
});
