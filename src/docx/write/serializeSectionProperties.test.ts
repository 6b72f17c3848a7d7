/*
 * Compares the `w:sectPr` written for a section with exact strings, order of children included.
 */
import { expect, test } from "vitest";
import type { SectionProperties } from "../../model/section";
import { serializeSectionProperties } from "./serializeSectionProperties";

// Portrait, a column count of 1 and page borders without a line write nothing of their own, while
// a top margin of 0 is kept. In the last row the unread `w:pgNumType` must land between margins
// and columns, not at the end.
test.each<[SectionProperties, string]>([
  [{ orientation: "portrait", pageBorders: { display: "allPages", top: { style: "none" } } }, ""],
  [{ columnCount: 1, columnSpace: 720 }, '<w:cols w:space="720"></w:cols>'],
  [{ columnSpace: 720, columns: [{}] }, '<w:cols w:space="720"><w:col/></w:cols>'],
  [
    { marginTop: 0, titlePg: true, headerReferences: [{ type: "first", rId: "rId1" }] },
    '<w:headerReference w:type="first" r:id="rId1"/><w:pgMar w:top="0"/><w:titlePg/>',
  ],
  [
    {
      marginTop: 0,
      columnSpace: 1,
      columnCount: 2,
      unreadChildren: ['<w:pgNumType w:start="5"/>'],
    },
    '<w:pgMar w:top="0"/><w:pgNumType w:start="5"/><w:cols w:num="2" w:space="1"></w:cols>',
  ],
])("a section with %j", (properties, children) => {
  expect(serializeSectionProperties(properties)).toBe(
    children && `<w:sectPr>${children}</w:sectPr>`,
  );
});
