/*
 * Holds the tag search against the full parser on one tricky text, then tries its name filter and
 * a text that breaks off.
 */
import { expect, test } from "vitest";
import { findElements } from "./findElements";
import { getChildElements, parseXml, type XmlParent } from "./xml";

const TEXT = `<?xml version="1.0"?><!-- <a> --><r x="1 > 0"><a b='"&amp;'><a/><![CDATA[</a>]]><b ></b ></a><ab/><a
  /><!--</r>--></r>`;

test("elements are found where the reader has them, and in comments and the like are none", () => {
  const read = (parent: XmlParent): unknown[] =>
    getChildElements(parent).flatMap((element) => {
      const { name, attributes, start, contentStart, contentEnd, end, parent } = element;
      const place = { start, contentStart, contentEnd, end };
      return [{ name, attributes, ...place, parent: parent?.start }, ...read(element)];
    });
  // Parents are compared by where they start, since each side builds its own objects.
  const all = findElements(TEXT).map(({ children, parent, ...element }) => ({
    ...element,
    parent: parent?.start,
  }));
  expect(all).toEqual(read(parseXml(TEXT)));
  // The element ab is no match: a space, slash or > must follow the name.
  expect(findElements(TEXT, /a|r/).map(({ name, children }) => [name, children.length])).toEqual([
    ["r", 2],
    ["a", 1],
    ["a", 0],
    ["a", 0],
  ]);
});

test("a text that breaks off is searched up to there, and only once", () => {
  // No comment here closes, so going on from each opening would scan the rest 100,000 times.
  expect(findElements(`<a><b>${"<!--<c ".repeat(100_000)}`)).toHaveLength(2);
});
