/*
 * Splices the missing styles in just before the root's end tag, so they follow those that stand
 * there already. A style whose id the part knows keeps its text, even where the model's differs.
 */
import { findChildren, getAttribute } from "../../model/read/xml";
import type { StyleDefinitions } from "../../model/styleDefinitions";
import type { Original } from "../write/original";
import { readElement } from "../write/readElement";
import { serializeStyle } from "../write/stylesPart";
import { declarePrefixes } from "./partText";

/** Adds to a style sheet the styles that it lacks. */
export function addStyles(part: string, { styles }: StyleDefinitions, original: Original): string {
  const root = readElement(part);
  const known = new Set(
    findChildren(root, "style").map((one) => getAttribute(one, "w", "styleId")),
  );
  const added = styles
    .filter(({ styleId }) => !known.has(styleId))
    .map((style) => serializeStyle(style, original));
  // The new texts may use prefixes that the root does not declare yet.
  const head = declarePrefixes(part.slice(0, root.contentEnd), added);
  return [head, ...added, part.slice(root.contentEnd)].join("");
}
