const COLOURS = [
  "--doc-bar",
  "--doc-surface",
  "--doc-scrim",
  "--doc-border",
  "--doc-border-strong",
  "--doc-text",
  "--doc-text-muted",
  "--doc-hover",
  "--doc-primary",
  "--doc-primary-hover",
  "--doc-on-primary",
  "--doc-primary-light",
  "--doc-mark",
  "--doc-error",
  "--doc-shadow-float",
  "--doc-shadow-dialog",
  "color-scheme",
  "forced-color-adjust",
];

const LAST_WORN = "frameStyle";

/** As the frame looked last: the page is not there yet. */
export function wearLastColours(): void {
  document.documentElement.style.cssText = localStorage.getItem(LAST_WORN) ?? "";
}

/** The frame follows the page's theme, also when the author or the system changes it. */
export function wearColours(page: Document): void {
  const { style } = document.documentElement;
  const copy = () => {
    const worn = getComputedStyle(page.documentElement);
    for (const name of COLOURS) style.setProperty(name, worn.getPropertyValue(name));
    localStorage.setItem(LAST_WORN, style.cssText);
  };
  copy();
  new MutationObserver(copy).observe(page.documentElement, { attributeFilter: ["data-theme"] });
  matchMedia("(forced-colors: active)").addEventListener("change", copy);
}

const FACE = /^@font-face.*"Hanken Grotesk Variable"/s;

/** The frame speaks in the page's voice. A typeface belongs to one document, but not its files. */
export function wearTypeface(page: Document): void {
  const faces = [...page.styleSheets].flatMap(({ cssRules, href }) =>
    Array.from(cssRules, ({ cssText }) => cssText)
      .filter((rule) => FACE.test(rule))
      .map((face) =>
        face.replace(
          /url\("(.+?)"\)/g,
          (_, path) => `url("${new URL(path, href ?? page.baseURI)}")`,
        ),
      ),
  );
  const style = document.createElement("style");
  style.textContent = faces.join("\n");
  document.head.append(style);
}
