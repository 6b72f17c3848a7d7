/*
 * Lays out two sections of paragraphs without lines and compares the printed numbers of all pages,
 * joined into one string. Layout and numbering get the same section list, so both see the same
 * bounds.
 */
import { expect, test } from "vitest";
import type { PageNumbers } from "../../model/section";
import type { FlowBlock } from "../flow/flowBlock";
import { layoutDocument } from "./layoutDocument";
import { listNumberedPages, printNumber } from "./pageNumbers";
import { listPageSections } from "./pageSections";

const FRONT_MATTER = { format: "lowerRoman", start: 1 };

/** Two sections with a page break in the midst of each. */
function printAll(first: PageNumbers, last?: PageNumbers, type?: "nextPage") {
  const kinds = ["paragraph", "pageBreak", "paragraph", "sectionBreak"] as const;
  // Seven blocks: the second section has no break of its own, so its numbering comes from the last
  // section's properties.
  const blocks = [...kinds, ...kinds.slice(0, 3)].map((kind, index): FlowBlock => {
    const place = { id: `block-${index}`, pmStart: index * 5, pmEnd: index * 5 + 5 };
    if (kind === "paragraph") return { kind, runs: [], ...place };
    return kind === "pageBreak"
      ? { kind, ...place }
      : { kind, type, section: { pageNumbers: first }, ...place };
  });
  const sections = listPageSections(blocks, { pageNumbers: last });
  const measures = blocks.map(({ kind }) =>
    kind === "paragraph"
      ? { kind, lines: [], totalHeight: 0 }
      : { kind: kind as "pageBreak" | "sectionBreak" },
  );
  const { pages } = layoutDocument(blocks, measures, { sections });
  const numbered = listNumberedPages(pages, blocks, sections);
  return pages.map(({ number }) => printNumber(numbered, number)).join(" ");
}

// In the last case the second section begins midway down sheet 2, so its start of 9 is passed
// over; its numbering takes effect on sheet 3, which counts on from ii and, without a format,
// prints 3.
test.each([
  ["begin again in their own form", FRONT_MATTER, { start: 1 }, "nextPage", "i ii 1 2"],
  ["go on in another form", FRONT_MATTER, { format: "upperLetter" }, "nextPage", "i ii C D"],
  ["go on in digits", { start: 0 }, undefined, "nextPage", "0 1 2 3"],
  ["go on where a section begins on the page", FRONT_MATTER, { start: 9 }, undefined, "i ii 3"],
] as const)("page numbers %s", (_how, first, last, type, expected) =>
  expect(printAll(first, last, type)).toBe(expected),
);
