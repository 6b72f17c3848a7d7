import type { BlockContent, Section } from "../document";
import type { SectionProperties } from "../section";
import { getDefaultSectionProperties } from "./parseSectionProperties";

/** Divides the body after each paragraph that ends a section; there is always at least one. */
export function buildSections(
  blocks: readonly BlockContent[],
  finalProperties?: SectionProperties,
): Section[] {
  const sections: Section[] = [];
  let content: BlockContent[] = [];
  for (const block of blocks) {
    content.push(block);
    if (block.type !== "paragraph" || !block.sectionProperties) continue;
    sections.push({ properties: block.sectionProperties, content });
    content = [];
  }
  if (content.length > 0 || sections.length === 0) {
    sections.push({ properties: finalProperties ?? getDefaultSectionProperties(), content });
  }
  return sections;
}
