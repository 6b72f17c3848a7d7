/*
 * Checks the texts that replace or add the date and the name, with the clock held still.
 */
import { expect, test, vi } from "vitest";
import { updateCoreProperties } from "./coreProperties";

/**
 * Both prefixes are declared here, so the date element carries no declarations of its own.
 */
const part = (content: string) =>
  `<cp:coreProperties xmlns:dcterms="d" xmlns:xsi="x">${content}</cp:coreProperties>`;
const modified =
  '<dcterms:modified xsi:type="dcterms:W3CDTF">2027-01-01T00:00:00.000Z</dcterms:modified>';
const by = (name: string) => `<cp:lastModifiedBy>${name}</cp:lastModifiedBy>`;

test.each([
  ["<dcterms:modified a='b'>then</dcterms:modified><a/>", undefined, `${modified}<a/>`],
  ["<a/>", "$& <b>", `<a/>${modified}${by("$&amp; &lt;b&gt;")}`],
  [`<dcterms:modified/>${by("")}`, "b", `<dcterms:modified/>${by("b")}`],
])("the core properties %s, saved by %s", (before, modifiedBy, after) => {
  // Months count from 0, which makes this the first of January.
  vi.useFakeTimers({ now: Date.UTC(2027, 0) });
  const options = { updateModifiedDate: true, modifiedBy };
  expect(updateCoreProperties(part(before), options)).toBe(part(after));
  vi.useRealTimers();
});
