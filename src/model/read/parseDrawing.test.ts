/*
 * Reads drawings through the paragraph parser, as they occur in a run, and compares the resulting
 * images. All tests share one table of relationships and one small stored picture, so whether a
 * form can be shown depends on which relationship it names. The cases cover placement, the older
 * picture markup, drawings that aren't pictures, and the choice among several forms.
 */
import { expect, test } from "vitest";
import { buildMediaMap } from "./media";
import { parseParagraph } from "./parseParagraph";
import { parseXmlDocument } from "./xml";

/**
 * The first target differs from the stored path in its slash, folder and case, and must still find
 * it; the second lies outside the package.
 */
const rels = new Map(
  ["/media/Photo.PNG", "https://example.org/a/b.gif"].map((target, index) => {
    const id = `rId${index}`;
    return [id, { id, type: "", target }];
  }),
);
/**
 * The four bytes 1, 2, 3, 4 become "AQIDBA==" in the data URLs expected below.
 */
const media = buildMediaMap(new Map([["word/media/photo.png", new Uint8Array([1, 2, 3, 4])]]));
// No stored file matches this one, and its format isn't one that browsers show, so it loses
// against any form that leads to the PNG.
rels.set("rIdOld", { id: "rIdOld", type: "", target: "media/map.emf" });

/** The first item of a run that holds this drawing. */
function parse(drawing: string) {
  // The text is pasted between the drawing tags unescaped. Some tests use that to close the
  // drawing early and put other elements straight into the run.
  const paragraph = parseXmlDocument(`<w:p><w:r><w:drawing>${drawing}</w:drawing></w:r></w:p>`);
  const [run] = paragraph ? parseParagraph(paragraph, { rels, media }).content : [];
  return run?.type === "run" ? run.content[0] : undefined;
}

const picture = (blip: string, xfrm = "", line = "") => `
  <a:graphic><a:graphicData><pic:pic>
    <pic:blipFill><a:blip ${blip}/></pic:blipFill><pic:spPr><a:xfrm ${xfrm}/>${line}</pic:spPr>
  </pic:pic></a:graphicData></a:graphic>`;

const BORDER = `<a:ln w="19050"><a:solidFill><a:srgbClr val="336699"/></a:solidFill><a:prstDash val="dash"/></a:ln>`;

// Unreadable or doubtful values are part of the first case: a size of "?" becomes 0, a distance of
// "x" is left out, and flags written "true" don't count, as "1" does. The rotation is 5430000 /
// 60000 = 90.5 degrees, and four zero margins give no padding. In the second, the distance 9 of
// the wrapping element replaces the anchor's 6, and the square wrapping outweighs "behindDoc".
test.each([
  [
    "an inline picture of the package",
    `<wp:inline distT="0" distB="x"><wp:extent cx="9525" cy="?"/><wp:effectExtent l="0" t="0" r="0" b="0"/>
      <wp:docPr id="7" name="Photo" descr="A dog" title="" decorative="true"/>
      ${picture(`r:embed="rId0"`, `rot="5430000" flipH="1" flipV="true"`, BORDER)}</wp:inline>`,
    {
      rId: "rId0",
      size: { width: 9525, height: 0 },
      wrap: { type: "inline", distT: 0 },
      id: "7",
      alt: "A dog",
      src: "data:image/png;base64,AQIDBA==",
      mimeType: "image/png",
      filename: "Photo.PNG",
      transform: { rotation: 90.5, flipH: true },
      outline: { width: 19050, color: { rgb: "336699" }, style: "dash" },
    },
  ],
  [
    "an anchored picture that is linked",
    `<wp:anchor behindDoc="1" distT="5" distL="6"><wp:positionH><wp:align>center</wp:align></wp:positionH>
      <wp:effectExtent l="3"/><wp:wrapSquare wrapText="left" distL="9"/>${picture(`r:link="rId1"`)}</wp:anchor>`,
    {
      rId: "rId1",
      size: { width: 0, height: 0 },
      wrap: { type: "square", wrapText: "left", distT: 5, distL: 9 },
      mimeType: "image/gif",
      filename: "b.gif",
      position: {
        horizontal: { relativeTo: "column", alignment: "center" },
        vertical: { relativeTo: "paragraph" },
      },
      padding: { left: 3, top: 0, right: 0, bottom: 0 },
    },
  ],
  [
    "a picture behind the text, of which nothing is known",
    `<wp:anchor behindDoc="1"><wp:positionV relativeFrom="page"><wp:posOffset>-12</wp:posOffset></wp:positionV>
      <wp:wrapNone/>${picture(`r:embed="rId9"`, "", `<a:ln w="9525"><a:noFill/></a:ln>`)}</wp:anchor>`,
    {
      rId: "rId9",
      size: { width: 0, height: 0 },
      wrap: { type: "behind" },
      position: {
        horizontal: { relativeTo: "column" },
        vertical: { relativeTo: "page", posOffset: -12 },
      },
    },
  ],
])("reads %s", (_what, drawing, image) =>
  expect(parse(drawing)).toEqual({ type: "drawing", image: { type: "image", ...image } }),
);

// One inch is 72 points, and 72 × 12700 = 914400; 36 points give 457200. With absolute placement
// the element stays raw XML.
test.each([
  ["a picture in the text", "width:1in;height:36pt", { width: 914400, height: 457200 }],
  ["one with a place of its own", "position:absolute;width:1in;height:36pt", undefined],
])("of the older form of pictures, %s is shown", (_what, style, size) => {
  const shape = `<v:shape style="${style}"><v:imagedata r:id="rId0"/></v:shape>`;
  // Closes the surrounding drawing at once and opens another at the end, so that the older element
  // stands directly in the run.
  const content = parse(`</w:drawing><w:pict>${shape}</w:pict><w:drawing>`);
  expect(content).toMatchObject(size ? { image: { rId: "rId0", size } } : { type: "rawXml" });
});

// The raw text must equal the source, so that the chart isn't lost although no image is made of
// it.
test("keeps a drawing that is no picture as it is", () => {
  const chart = `<wp:inline><a:graphic><a:graphicData><c:chart r:id="rId4"/></a:graphicData></a:graphic></wp:inline>`;
  expect(parse(chart)).toEqual({ type: "rawXml", xml: `<w:drawing>${chart}</w:drawing>` });
});

const choice = (first: string, second: string) =>
  `<mc:AlternateContent><mc:Choice>${first}</mc:Choice><mc:Fallback>${second}</mc:Fallback></mc:AlternateContent>`;
/**
 * Used as the form that can't be shown, so that the tests below prove a real choice and not just
 * the first hit.
 */
const old = picture(`r:embed="rIdOld"`);
const inline = (graphic: string) => `<wp:inline>${graphic}</wp:inline>`;

// With the SVG, the image keeps the relationship of the original picture while its data come from
// the SVG. In the other cases the relationship changes too, because a different picture was
// chosen. The last two also hold a drawing with an empty graphic, which must be passed over rather
// than become an image without data.
test.each([
  [
    "an SVG beside it",
    inline(
      old.replace(
        /(<a:blip [^/]*)\/>/,
        `$1><a:extLst><a:ext><asvg:svgBlip r:embed="rId0"/></a:ext></a:extLst></a:blip>`,
      ),
    ),
    "rIdOld",
  ],
  [
    "an alternative inside the drawing",
    inline(
      old.replace(/<pic:blipFill>.*<\/pic:blipFill>/, (fill) =>
        choice(fill, fill.replace("rIdOld", "rId0")),
      ),
    ),
    "rId0",
  ],
  [
    "another drawing",
    `</w:drawing>${choice(
      `<w:drawing>${inline("<a:graphic/>")}</w:drawing><w:drawing>${inline(old)}</w:drawing>`,
      `<w:drawing>${inline(picture(`r:embed="rId0"`))}</w:drawing>`,
    )}<w:drawing>`,
    "rId0",
  ],
  [
    "an older form",
    `</w:drawing>${choice(
      `<w:drawing>${inline("<a:graphic/>")}</w:drawing>`,
      `<w:pict><v:shape style="width:1in;height:1in"><v:imagedata r:id="rId0"/></v:shape></w:pict>`,
    )}<w:drawing>`,
    "rId0",
  ],
])("of a picture with %s the form is shown that browsers can show", (_what, drawing, rId) =>
  expect(parse(drawing)).toMatchObject({
    image: { rId, mimeType: "image/png", src: "data:image/png;base64,AQIDBA==" },
  }),
);
