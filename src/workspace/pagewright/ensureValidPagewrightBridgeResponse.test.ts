/*
 * Runs the check of engine answers on sound answers and on faulty ones, most of them made by
 * spreading one field over ANSWER. Each refusal is compared by its full message, so the path of
 * the faulty field counts as well.
 */
import { expect, test } from "vitest";
import { ensureValidPagewrightBridgeResponse } from "./ensureValidPagewrightBridgeResponse";

const LINE = { pageNumber: 0, paragraphIndex: 0, lineIndex: 0, xPx: 1.5, yPx: 2, text: "a" };
const REPORT = {
  firstChangedParagraph: 1,
  recomputedParagraphs: 1,
  repaginatedParagraphs: 9,
  pagesBefore: 3,
  pagesAfter: 3,
};
const ANSWER = {
  pageCount: 3,
  initialLayoutMs: 0,
  editLayoutRenderMs: 0.5,
  layoutReport: null,
  renderCommands: [],
};

// toBe asks for the same object, not an equal copy, both with a null report and no lines and with
// both filled in.
test("a sound answer comes back as it is", () => {
  for (const answer of [ANSWER, { ...ANSWER, layoutReport: REPORT, renderCommands: [LINE] }]) {
    expect(ensureValidPagewrightBridgeResponse(answer)).toBe(answer);
  }
});

const NUMBER = "must be a finite non-negative number";

// { pageCount: 3 } lacks four fields, but the error names only initialLayoutMs, the first of them
// to be checked.
test.each([
  [null, "expected an object"],
  [[ANSWER], "expected an object"],
  [{ ...ANSWER, pageCount: "3" }, `pageCount ${NUMBER}`],
  [{ ...ANSWER, pageCount: Number.POSITIVE_INFINITY }, `pageCount ${NUMBER}`],
  [{ pageCount: 3 }, `initialLayoutMs ${NUMBER}`],
  [{ ...ANSWER, layoutReport: undefined }, "layoutReport must be null or an object"],
  [{ ...ANSWER, layoutReport: { ...REPORT, pagesAfter: -1 } }, `layoutReport.pagesAfter ${NUMBER}`],
  [{ ...ANSWER, renderCommands: undefined }, "renderCommands must be an array"],
  [{ ...ANSWER, renderCommands: [LINE, null] }, "renderCommands[1] must be an object"],
  [{ ...ANSWER, renderCommands: [LINE, { ...LINE, yPx: -1 }] }, `renderCommands[1].yPx ${NUMBER}`],
  [
    { ...ANSWER, renderCommands: [{ ...LINE, text: 7 }] },
    "renderCommands[0].text must be a string",
  ],
])("%j is refused", (answer, fault) =>
  expect(() => ensureValidPagewrightBridgeResponse(answer)).toThrow(
    new Error(`Invalid Pagewright response: ${fault}`),
  ),
);
