/*
 * Makes a blank manuscript at each of two faked moments and compares the texts of their parts, and
 * the dates and compression methods of their zip entries.
 */
import { Uint8ArrayReader, ZipReader } from "@zip.js/zip.js";
import { expect, test, vi } from "vitest";
import { unzipDocx } from "../model/read/docxPackage";
import { createBlankDocx } from "./blankDocx";

test("two blank manuscripts differ only in the moment that they name", async () => {
  // Other timers stay real for the asynchronous work.
  vi.useFakeTimers({ toFake: ["Date"] });
  const texts = [];
  const archives = [];
  for (const moment of ["2026-01-31T09:05:07.123Z", "2026-03-01T00:00:00.000Z"]) {
    vi.setSystemTime(moment);
    const bytes = await createBlankDocx();
    const { allXml } = await unzipDocx(bytes);
    // Both moments become the same word, so any other difference in the texts still shows.
    texts.push([...allXml].map(([path, xml]) => `${path}: ${xml.replaceAll(moment, "now")}`));
    const entries = await new ZipReader(new Uint8ArrayReader(new Uint8Array(bytes))).getEntries();
    archives.push(
      entries.map(({ lastModDate, compressionMethod }) => [lastModDate, compressionMethod]),
    );
  }
  vi.useRealTimers();
  expect(texts[1]).toEqual(texts[0]);
  expect(archives[1]).toEqual(archives[0]);
  expect(texts[0]?.join()).toContain("<dc:creator>Quillet</dc:creator>");
});
