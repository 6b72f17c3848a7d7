import { setPinnedPages } from "../../../layout/paint/renderPages";
import { picturesShown } from "../../../model/showPicture";
import { TWIPS_PER_INCH } from "../../../model/units";
import type { PageSizeTwips } from "../DocxEditorHandle";
import type { OpenDocument } from "../OpenDocument";
import { readPageSize } from "./pageSize";

/** How long a window that does not say that it has loaded is waited for. */
const LOADING_PATIENCE_MS = 1000;

/**
 * Prints the pages from a window of their own, or all that is on the screen when there can't be one. In
 * the first moments of a long text it waits for the last page.
 */
export function printPages(openDocument: OpenDocument): void {
  const pages = openDocument.painting.getSnapshot()?.pagesContainer;
  if (!pages) {
    const stopWaiting = openDocument.painting.subscribe(() => {
      stopWaiting();
      printPages(openDocument);
    });
    return;
  }
  const sheet = window.open("", "_blank");
  if (sheet) {
    void fillSheet(sheet, pages, openDocument);
  } else {
    window.print();
  }
  openDocument.props.onPrint?.();
}

async function fillSheet(sheet: Window, pages: HTMLElement, openDocument: OpenDocument) {
  pinAllPages(pages);
  await picturesShown();
  sheet.document.write(writePrintDocument(copyPages(pages), readPageSize(openDocument)));
  printWhenLoaded(sheet);
  sheet.document.close();
}

/** Of a long document only the pages near the view are painted. */
const pinAllPages = (pages: HTMLElement) =>
  setPinnedPages(
    pages,
    Array.from(pages.children, (_page, index) => index),
    "print",
  );

/** With all pages, also those that are not near the view. */
export function copyPages(pages: HTMLElement): HTMLElement {
  pinAllPages(pages);
  const copy = pages.cloneNode(true) as HTMLElement;
  setPinnedPages(pages, [], "print");
  copy.removeAttribute("style");
  const copied = [...copy.querySelectorAll<HTMLElement>(".layout-page")];
  for (const page of copied) {
    page.style.boxShadow = "none";
    page.style.margin = "0";
  }
  giveSheetsTheirSizes(copy, copied);
  return copy;
}

/** Where not all pages have one size, each names the sheet on which it is printed. */
function giveSheetsTheirSizes(copy: HTMLElement, pages: readonly HTMLElement[]): void {
  const sheets = new Map<string, string>();
  for (const { style } of pages) {
    const size = `${style.width} ${style.height}`;
    const name = sheets.get(size) ?? `sheet-${sheets.size}`;
    sheets.set(size, name);
    style.setProperty("page", name);
  }
  if (sheets.size < 2) return;
  const rules = [...sheets].map(([size, name]) => `@page ${name} { margin: 0; size: ${size}; }`);
  const element = document.createElement("style");
  element.textContent = rules.join("\n");
  copy.append(element);
}

/** What a document needs that holds nothing but such a copy. */
export const writePrintStyle = ({ width, height }: PageSizeTwips) => `
  * { margin: 0; padding: 0; }
  body { background: #fff; }
  .layout-page { break-after: page; }
  .layout-page:last-child { break-after: auto; }
  @page { margin: 0; size: ${width / TWIPS_PER_INCH}in ${height / TWIPS_PER_INCH}in; }`;

const writePrintDocument = (pages: HTMLElement, size: PageSizeTwips) => `<!DOCTYPE html>
<html>
  <head>
    <title>Print</title>
    <style>
      ${listFontFaces().join("\n")}
      ${writePrintStyle(size)}
    </style>
  </head>
  <body>${pages.outerHTML}</body>
</html>`;

function listFontFaces(): string[] {
  return [...document.styleSheets].flatMap((sheet) => {
    try {
      return [...sheet.cssRules]
        .filter((rule) => rule instanceof CSSFontFaceRule)
        .map(({ cssText }) => withWholeAddresses(cssText, sheet.href ?? document.baseURI));
    } catch {
      return []; // a sheet from elsewhere keeps its rules to itself
    }
  });
}

/** An address in a style sheet counts from there. */
const withWholeAddresses = (css: string, base: string) =>
  css.replace(/url\("(.*?)"\)/g, (_url, address) => `url("${new URL(address, base).href}")`);

function printWhenLoaded(sheet: Window): void {
  let isPrinted = false;
  const print = async () => {
    if (isPrinted || sheet.closed) return;
    isPrinted = true;
    await sheet.document.fonts.ready;
    sheet.print();
  };
  sheet.addEventListener("afterprint", () => sheet.close());
  sheet.addEventListener("load", print);
  setTimeout(print, LOADING_PATIENCE_MS);
}
