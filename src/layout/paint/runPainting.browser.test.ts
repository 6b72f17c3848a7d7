/*
 * Checks how runs of text and pictures are painted. Text cases go through one helper, which paints
 * a single letter with the formatting under test, and compare its styles, data attributes or link.
 * Picture cases attach what they paint to the page, since only there does it get boxes to measure.
 */
import { expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import type { FlowRunFormatting } from "../flow/flowBlock";
import { convertImageRun } from "../flow/flowImage";
import { renderInlineImageRun, renderTextRun } from "./runPainting";

const paint = (formatting: FlowRunFormatting) =>
  renderTextRun({ kind: "text", text: "x", ...formatting }, document);

/**
 * Of several ids only the first reaches the element, hence "3" in the cases below.
 */
const comment = { commentIds: [3, 4] };
/**
 * The revision id 0 is falsy and must still come out as "0".
 */
const insertion = { isInsertion: true, changeAuthor: "Ava", changeRevisionId: 0 };

test.each<[string, FlowRunFormatting, Partial<CSSStyleDeclaration>, DOMStringMap]>([
  [
    "the font's whole stack and its size in pixels",
    { fontFamily: "Georgia", fontSize: 12 },
    { fontFamily: 'Georgia, Tinos, "Times New Roman", serif', fontSize: "16px" },
    {},
  ],
  [
    "a comment over a highlight",
    { highlight: "#ffff00", ...comment },
    { backgroundColor: "rgba(255, 212, 0, 0.25)" },
    { commentId: "3" },
  ],
  [
    "an insertion over a comment",
    { ...comment, ...insertion },
    { backgroundColor: "rgba(52, 168, 83, 0.08)", borderBottom: "2px dashed rgb(46, 125, 50)" },
    { commentId: "3", changeAuthor: "Ava", revisionId: "0" },
  ],
  [
    "a deletion, struck through once",
    { isDeletion: true, strike: true, underline: { style: "wave", color: "#0000ff" } },
    {
      textDecorationLine: "underline line-through",
      textDecorationStyle: "wavy",
      textDecorationColor: "rgb(198, 40, 40)",
    },
    {},
  ],
  [
    "raised text, whatever its size",
    { superscript: true, fontSize: 24 },
    { verticalAlign: "super", fontSize: "0.58em" },
    {},
  ],
])("paints %s", (_what, formatting, style, dataset) => {
  const span = paint(formatting);
  // Only the named styles are compared, as the browser spells them: #2e7d32 reads rgb(46, 125,
  // 50). The data attributes must match exactly, so a stray one fails.
  expect(span.style).toMatchObject(style);
  expect({ ...span.dataset }).toEqual(dataset);
});

// The scheme is matched in upper or lower case but only at the very start, so even a leading space
// leaves the link without an address.
test.each([
  ["HTTPS://example.org", "HTTPS://example.org", "_blank"],
  ["mailto:ava@example.org", "mailto:ava@example.org", "_blank"],
  ["#chapter-2", "#chapter-2", null],
  ["javascript:alert(1)", null, null],
  [" javascript:alert(1)", null, null],
  ["file:///etc/passwd", null, null],
])("a link to %s", (address, href, target) => {
  const link = paint({ hyperlink: { href: address } }).querySelector("a");
  expect(link?.textContent).toBe("x");
  expect([link?.getAttribute("href"), link?.getAttribute("target")]).toEqual([href, target]);
});

test("a picture that cannot be shown stands on the line of the text", async () => {
  const size = { width: 30, height: 40 };
  const image = renderInlineImageRun({ kind: "image", src: "data:,", alt: "A", ...size }, document);
  const letter = document.createElement("span");
  // An empty inline block rests its bottom edge on the baseline.
  letter.style.cssText = "display: inline-block; width: 5px; height: 5px";
  document.body.append(image, letter);
  // The empty picture fails to decode; that is awaited and swallowed before the boxes are read.
  await image.decode().catch(() => {});
  const [foot, line] = [image, letter].map((one) => one.getBoundingClientRect().bottom);
  expect(foot).toBe(line);
});

test.each([
  ["rotate(90deg) scaleX(-1)", 30, 40],
  ["rotate(-270deg)", 30, 40],
  ["rotate(180deg)", 40, 30],
])("a picture with %s fills its room", (transform, width, height) => {
  const image = schema.node("image", { src: "data:,", width: 40, height: 30, transform });
  const run = convertImageRun(image, 0);
  expect([run.width, run.height]).toEqual([width, height]);
  const room = document.createElement("div");
  // The room shrinks to the picture's margin box. For a run of 30 by 40 on its side, the element
  // is 40 by 30 with margins of 5px above and below and -5px at the sides, so both boxes come to
  // 30 by 40.
  room.style.cssText = "position: absolute; display: flex";
  room.append(renderInlineImageRun(run, document));
  document.body.append(room);
  const [taken, painted] = [room, room.firstElementChild!].map((one) => {
    const box = one.getBoundingClientRect();
    return [box.x, box.y, box.width, box.height].map(Math.round);
  });
  expect(painted).toEqual(taken);
});
