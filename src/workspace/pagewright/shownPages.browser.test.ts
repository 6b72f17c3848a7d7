/*
 * Checks in a real browser how the heights of tables and pictures and the measures of a page are
 * read from laid-out HTML. Each case writes its markup into the document body, calls one collector
 * with the shared root and compares plain numbers. The root is made anew before each test.
 */
import { beforeEach, expect, test } from "vitest";
import { collectRenderedPagewrightPageChrome } from "./pageChrome";
import { collectRenderedPagewrightBlockHeights } from "./renderedBlockHeights";

let root: HTMLElement;

/**
 * Pages stand beside the root, not in it. Setting the body's HTML discards the old root, so the
 * variable has to be pointed at the new one.
 */
function show(html: string) {
  document.body.innerHTML = `<div id="root"></div>${html}`;
  root = document.querySelector<HTMLElement>("#root") ?? document.body;
}

beforeEach(() => show(""));

test("tables and pictures count once, also when one holds the other", () => {
  const image = (height: number) => `<img alt="" style="display: block; height: ${height}px">`;
  const table = (height: number, content = "") =>
    `<table style="height: ${height}px; border-spacing: 0"><td style="padding: 0">${content}</table>`;
  // The inner table and its neighbour picture belong to the table of 200, the picture of 0 has no
  // height, and the separator is left out by its class. That leaves 200 and 70, and 30 and 60.
  root.innerHTML = [
    image(30),
    table(200, table(50) + image(40)),
    image(0),
    '<img alt="" class="ProseMirror-separator" style="height: 9px">',
    image(60),
    table(70),
  ].join("");
  expect(collectRenderedPagewrightBlockHeights(root)).toEqual({
    tableHeightsPx: [200, 70],
    imageHeightsPx: [30, 60],
  });
});

const sheet = (content: string, style = "") =>
  `<div data-page-number="1" style="position: relative; width: 600px; height: 900px; ${style}">${content}</div>`;
/**
 * The inset runs top, right, bottom, left, which is the order in which the expected margins are
 * written.
 */
const text =
  '<div class="layout-page-content" style="position: absolute; inset: 96px 80px 72px 60px"></div>';

test.each([
  ["a painted page", sheet(text), "600 900 96 80 72 60"],
  [
    "one that is painted behind others that are not",
    sheet("") + sheet(text),
    "600 900 96 80 72 60",
  ],
  ["an empty page", sheet("", "box-sizing: border-box; padding: 10px 20px"), "600 900 10 20 10 20"],
  ["a page that has no size yet", sheet(text, "display: none"), undefined],
  ["no page", "", undefined],
])("the measures of %s", (_what, html, expected) => {
  show(html);
  const chrome = collectRenderedPagewrightPageChrome(root);
  const { top, right, bottom, left } = chrome?.margins ?? {};
  const measures = chrome && [chrome.pageWidthPx, chrome.pageHeightPx, top, right, bottom, left];
  expect(measures?.join(" ")).toBe(expected);
});
