import type { Document, DocumentBody } from "./document";
import type { FontFamily } from "./formatting";
import { pause } from "./pause";
import { settings } from "./settings";
import type { StyleDefinitions } from "./styleDefinitions";
import type { Theme } from "./theme";

const STYLESHEET_TIMEOUT_MS = 5000;
const FACE_TIMEOUT_MS = 3000;
/** What nearly every book needs: titles are bold, and thoughts italic. */
const USUAL_LOOKS = ["400", "700", "italic 400"];

/** The open family that takes the place of an office font, mostly with letters of the same widths. */
const FONT_MAPPING: ReadonlyMap<string, string> = new Map([
  ["Calibri", "Carlito"],
  ["Cambria", "Caladea"],
  ["Arial", "Arimo"],
  ["Times New Roman", "Tinos"],
  ["Courier New", "Cousine"],
  ["Garamond", "EB Garamond"],
  ["Book Antiqua", "EB Garamond"],
  ["Georgia", "Tinos"],
  ["Verdana", "Open Sans"],
  ["Tahoma", "Open Sans"],
  ["Trebuchet MS", "Source Sans Pro"],
  ["Century Gothic", "Poppins"],
  ["Franklin Gothic", "Libre Franklin"],
  ["Palatino", "EB Garamond"],
  ["Palatino Linotype", "EB Garamond"],
  ["Lucida Sans", "Open Sans"],
  ["Segoe UI", "Open Sans"],
  ["Impact", "Anton"],
  ["Comic Sans MS", "Comic Neue"],
  ["Consolas", "Inconsolata"],
  ["Lucida Console", "Inconsolata"],
  ["Monaco", "Fira Code"],
]);

type FontsLoadedListener = (families: readonly string[]) => void;

// What has loaded stays loaded for every document that the page opens.
const loadedFonts = new Set<string>();
const loadingFonts = new Map<string, Promise<boolean>>();
/** By service: a stylesheet that has all families. */
const wholeStylesheets = new Map<string, Promise<boolean>>();
const loadCallbacks = new Set<FontsLoadedListener>();

/** Calls `listener` with each family as it arrives, until the function that comes back is called. */
export function onFontsLoaded(listener: FontsLoadedListener): () => void {
  loadCallbacks.add(listener);
  return () => {
    loadCallbacks.delete(listener);
  };
}

function notifyCallbacks(families: readonly string[]) {
  for (const listener of loadCallbacks) {
    try {
      listener(families);
    } catch (error) {
      console.warn("Font load callback error:", error);
    }
  }
}

/** Loads the fonts that a document names, side by side. */
export const loadDocumentFonts = (document: Document) =>
  loadFontsWithMapping([...extractFontsFromDocument(document)]);

export const extractFontsFromDocument = ({ package: { document, styles } }: Document) =>
  namesOf([styles?.docDefaults?.rPr?.fontFamily, ...runFonts(document), ...styleFonts(styles)]);

/** Loads what a document just read may need, its theme's fonts included. Never fails. */
export async function preloadFonts(
  theme: Theme,
  styles: StyleDefinitions | undefined,
  body: DocumentBody,
): Promise<void> {
  const { majorFont, minorFont } = theme.fontScheme;
  const names = namesOf([
    { ascii: majorFont.latin },
    { ascii: minorFont.latin },
    { ascii: styles?.docDefaults?.rPr?.fontFamily?.ascii },
    ...styleFonts(styles),
    ...runFonts(body),
  ]);
  try {
    await loadFontsWithMapping([...names]);
  } catch (error) {
    console.warn("Failed to load some fonts:", error);
  }
}

const styleFonts = (styles: StyleDefinitions | undefined) =>
  styles?.styles.map((style) => style.rPr?.fontFamily) ?? [];

const runFonts = ({ content }: DocumentBody) =>
  content.flatMap((block) =>
    block.type === "paragraph"
      ? block.content.flatMap((item) => (item.type === "run" && item.formatting?.fontFamily) || [])
      : [],
  );

function namesOf(fonts: readonly (FontFamily | undefined)[]): Set<string> {
  const names = new Set(fonts.flatMap((font) => [font?.ascii ?? "", font?.hAnsi ?? ""]));
  names.delete("");
  return names;
}

export async function loadFontsWithMapping(names: readonly string[]): Promise<void> {
  const families = new Set(names.map((name) => name.trim()));
  await Promise.all([...families].map(loadFontWithMapping));
}

/** Loads the family that stands for an office font, or the font itself. */
export async function loadFontWithMapping(name: string): Promise<boolean> {
  const isLoaded = await loadFont(getGoogleFontEquivalent(name));
  if (isLoaded) loadedFonts.add(name.trim());
  return isLoaded;
}

export const getGoogleFontEquivalent = (name: string) =>
  FONT_MAPPING.get(name.trim()) ?? name.trim();

/** Whether the family has arrived in the page. Calls for one family share one request. */
export function loadFont(name: string): Promise<boolean> {
  const family = name.trim();
  if (loadedFonts.has(family)) return Promise.resolve(true);
  // A worker has no page that could use the font.
  if (typeof document === "undefined") return Promise.resolve(false);

  const pending = loadingFonts.get(family);
  if (pending) return pending;
  const loading = fetchFont(family).finally(() => loadingFonts.delete(family));
  loadingFonts.set(family, loading);
  return loading;
}

async function fetchFont(family: string): Promise<boolean> {
  try {
    const hasArrived = await (settings.hasOneFontStylesheet
      ? addWholeStylesheet(family)
      : addStylesheet(getGoogleFontsUrl(family)));
    if (!hasArrived || !isDeclared(family)) return false;
    await Promise.all(
      USUAL_LOOKS.map((look) => waitForFontAvailable(family, FACE_TIMEOUT_MS, look)),
    );
    loadedFonts.add(family);
    notifyCallbacks([family]);
    return true;
  } catch (error) {
    console.warn(`Failed to load font "${family}":`, error);
    return false;
  }
}

export function getGoogleFontsUrl(
  family: string,
  weights: readonly number[] = [400, 700],
  styles: readonly string[] = ["normal", "italic"],
): string {
  const faces = styles
    .flatMap((style) => weights.map((weight) => `${style === "italic" ? 1 : 0},${weight}`))
    .toSorted()
    .join(";");
  const query = `family=${encodeURIComponent(family)}:ital,wght@${faces}&display=swap`;
  return `${settings.webFontService}/css2?${query}`;
}

const isDeclared = (family: string) =>
  [...document.fonts].some((face) => face.family.replace(/^["']|["']$/g, "") === family);

/** One request serves all families, unless it fails. */
async function addWholeStylesheet(family: string): Promise<boolean> {
  const service = settings.webFontService;
  const stylesheet = wholeStylesheets.get(service) ?? addStylesheet(getGoogleFontsUrl(family));
  wholeStylesheets.set(service, stylesheet);
  const hasArrived = await stylesheet;
  if (!hasArrived) wholeStylesheets.delete(service);
  return hasArrived;
}

/** Whether the stylesheet has arrived in time. It stays in the page in any case. */
function addStylesheet(href: string): Promise<boolean> {
  return new Promise((resolve) => {
    const link = document.createElement("link");
    link.rel = "stylesheet";
    link.href = href;
    link.onload = () => resolve(true);
    link.onerror = () => resolve(false);
    setTimeout(() => resolve(false), STYLESHEET_TIMEOUT_MS);
    document.head.append(link);
  });
}

/** Waits until the family's face can be measured and painted; false when it takes too long. */
export async function waitForFontAvailable(
  family: string,
  timeoutMs: number,
  look = "400",
): Promise<boolean> {
  const face = `${look} 16px "${family}"`;
  try {
    await Promise.race([document.fonts.load(face), pause(timeoutMs)]);
    return document.fonts.check(face);
  } catch {
    // The page cannot tell; a moment later the face is most likely there.
    await pause(100);
    return true;
  }
}
