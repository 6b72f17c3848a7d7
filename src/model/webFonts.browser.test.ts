/*
 * Loads fonts from the real service into a real page and counts the stylesheet links that this
 * leaves in the head. Loaded families are remembered by the module across tests, so the two tests
 * use different ones.
 */
import { afterEach, expect, test, vi } from "vitest";
import { settings } from "./settings";
import { loadFont, loadFontsWithMapping, onFontsLoaded } from "./webFonts";

const service = settings.webFontService;
afterEach(() => {
  settings.webFontService = service;
});

const requestsFor = (family: string) =>
  document.head.querySelectorAll(`link[href*="family=${family}:"]`).length;

test("an office font is fetched once under its open name and announced once", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const heard: string[] = [];
  // Registered before the listener that records, so its error would keep the family from `heard`
  // if it were not caught.
  const stopFailing = onFontsLoaded(() => {
    throw new Error("A listener of no use");
  });
  const stop = onFontsLoaded((families) => heard.push(...families));

  await Promise.all([loadFontsWithMapping([" Calibri", "Calibri"]), loadFont("Carlito")]);
  // "Calibri" is noted as loaded beside "Carlito", so this needs no further request.
  expect(await loadFont("Calibri")).toBe(true);
  expect(heard).toEqual(["Carlito"]);
  expect(requestsFor("Carlito")).toBe(1);
  expect(document.fonts.check("italic 16px Carlito")).toBe(true);
  expect(warn).toHaveBeenCalledOnce();

  stopFailing();
  stop();
  await loadFont("Tinos");
  expect(heard).toEqual(["Carlito"]);
});

test("a font that does not come is asked for again", async () => {
  settings.webFontService = "http://localhost:1";
  expect(await loadFont("Caladea")).toBe(false);
  expect(await loadFont("Caladea")).toBe(false);
  // A failed link stays in the head, so two attempts count as two.
  expect(requestsFor("Caladea")).toBe(2);

  settings.webFontService = service;
  expect(await loadFont("Caladea")).toBe(true);
});
