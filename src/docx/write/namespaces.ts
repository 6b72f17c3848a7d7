/**
 * Holds the namespace addresses for the written parts and turns a table of them into the
 * attributes of a root tag. The entries are written in the order of their keys.
 */
const WORD = "http://schemas.microsoft.com/office/word";
const OPEN = "http://schemas.openxmlformats.org";

/** The prefixes declared on the root of the main part, of headers and of footers. */
export const NAMESPACES = {
  wpc: `${WORD}/2010/wordprocessingCanvas`,
  mc: `${OPEN}/markup-compatibility/2006`,
  o: "urn:schemas-microsoft-com:office:office",
  r: `${OPEN}/officeDocument/2006/relationships`,
  m: `${OPEN}/officeDocument/2006/math`,
  v: "urn:schemas-microsoft-com:vml",
  wp14: `${WORD}/2010/wordprocessingDrawing`,
  wp: `${OPEN}/drawingml/2006/wordprocessingDrawing`,
  w10: "urn:schemas-microsoft-com:office:word",
  w: `${OPEN}/wordprocessingml/2006/main`,
  w14: `${WORD}/2010/wordml`,
  w15: `${WORD}/2012/wordml`,
  wpg: `${WORD}/2010/wordprocessingGroup`,
  wps: `${WORD}/2010/wordprocessingShape`,
} as const;

/**
 * w15 is left out of the comments part. wpg and wps are only set aside, to be put back below, so
 * that wpi and wne land around wps in the written order.
 */
const { w15: _, wpg, wps, ...SHARED } = NAMESPACES;
export const COMMENTS_NAMESPACES = {
  ...SHARED,
  wpg,
  wpi: `${WORD}/2010/wordprocessingInk`,
  wne: `${WORD}/2006/wordml`,
  wps,
} as const;

/** Declared where a drawing needs them. */
export const DRAWING_NAMESPACE = `${OPEN}/drawingml/2006/main`;
export const PICTURE_NAMESPACE = `${OPEN}/drawingml/2006/picture`;

/** What older programs may skip. */
export const IGNORABLE_PREFIXES = ["w14", "w15", "wp14"];

/**
 * Nothing is escaped here, so a table must hold text that can stand in an attribute as it is.
 */
export const buildNamespaceDeclarations = (
  namespaces: Readonly<Record<string, string>> = NAMESPACES,
): string =>
  Object.entries(namespaces)
    .map(([prefix, namespace]) => `xmlns:${prefix}="${namespace}"`)
    .join(" ");
