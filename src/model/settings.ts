/** What can be set when the page is built. The addresses carry no slash at the end. */
export const settings = {
  /** The manuscript service, unless the shell runs one of its own. */
  apiBaseUrl: address(import.meta.env.VITE_API_BASE_URL, "http://localhost:8080"),
  /** Where the stylesheet `css2` of the web fonts lies: by default beside the page itself. */
  webFontService: address(import.meta.env.VITE_WEB_FONT_SERVICE, import.meta.env.BASE_URL),
  /** The stylesheet beside the page has all its families at once, whichever is asked for. */
  hasOneFontStylesheet: !import.meta.env.VITE_WEB_FONT_SERVICE,
  /** The document-conversion service on the author's own machine. */
  pdfConverterUrl: address(import.meta.env.VITE_PDF_CONVERTER_URL, "http://localhost:3000"),
  /** The service's web bookshelf, for pages on its production hosts and for all others. */
  vantorelWebProdUrl: address(import.meta.env.VITE_VANTOREL_WEB_PROD_URL, "bookshelf.html"),
  vantorelWebDevUrl: address(import.meta.env.VITE_VANTOREL_WEB_DEV_URL, "bookshelf.html"),
  /** Production hosts end in the domain or have one of the names in them. */
  productionDomain: import.meta.env.VITE_VANTOREL_PROD_DOMAIN ?? "",
  productionProjects: list(import.meta.env.VITE_VANTOREL_PROD_PROJECTS),
};

function list(configured = ""): string[] {
  return configured.split(",").filter(Boolean);
}

function address(configured: string | undefined, fallback: string): string {
  return (configured || fallback).replace(/\/+$/, "");
}
