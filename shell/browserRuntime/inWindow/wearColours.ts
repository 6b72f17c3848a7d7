/**
 * Copies the listed properties from the page's root element to the frame's, at once and again
 * whenever the page's `data-theme` attribute changes.
 */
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
  "--doc-error",
  "--doc-shadow-float",
  "--doc-shadow-dialog",
  "color-scheme",
];

/** The frame follows the page's theme, also when the author changes it. */
export function wearColours(page: Document): void {
  const copy = () => {
    // Computed values count whichever rule sets them. A name the page doesn't define reads as
    // empty, which removes it from the frame.
    const worn = getComputedStyle(page.documentElement);
    for (const name of COLOURS)
      document.documentElement.style.setProperty(name, worn.getPropertyValue(name));
  };
  copy();
  new MutationObserver(copy).observe(page.documentElement, { attributeFilter: ["data-theme"] });
}
