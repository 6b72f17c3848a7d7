import type { Node } from "prosemirror-model";
import type { BlockContent, Document, DocumentBody } from "../../../model/document";
import type { SectionProperties } from "../../../model/section";
import { updateRecord } from "../../../model/updateRecord";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { deriveSection, keepHeaders } from "./keptHeaders";

export type BreakType = NonNullable<ParagraphAttrs["sectionBreakType"]>;

/** How the break behind each paragraph that ends a section acts. */
export type BreakTypes = ReadonlyMap<BlockContent, BreakType>;

/**
 * In a file the kind of a section says how that section itself starts, so the break behind a
 * paragraph is told by the section that follows.
 */
export function breakTypesOf({ originalBuffer, package: { document } }: Document): BreakTypes {
  const types = new Map<BlockContent, BreakType>();
  if (!originalBuffer) return types;
  let following = document.finalSectionProperties;
  for (let index = document.content.length - 1; index >= 0; index--) {
    const block = document.content[index];
    if (block?.type !== "paragraph" || !block.sectionProperties) continue;
    types.set(block, startOf(following));
    following = block.sectionProperties;
  }
  return types;
}

/** A section that does not say how it starts begins a page; so, on the pages here, does a column. */
function startOf(section: SectionProperties | undefined): BreakType {
  const start = section?.sectionStart;
  return start === undefined || start === "nextColumn" ? "nextPage" : start;
}

/** The set-up of the section that ends with a paragraph, as far as the paragraph itself tells it. */
export const sectionOf = (attrs: ParagraphAttrs | undefined): SectionProperties | undefined =>
  attrs?.sectionProperties ??
  (attrs?.sectionBreakType ? { sectionStart: attrs.sectionBreakType } : undefined);

/** The page setups of all sections, in order. */
export const sectionsOf = ({ package: { document } }: Document): SectionProperties[] => [
  ...document.content.flatMap(
    (block) => (block.type === "paragraph" && block.sectionProperties) || [],
  ),
  document.finalSectionProperties ?? {},
];

/**
 * Writes how each break acts into the section behind it. A break made in the editor gives the text
 * before it the set-up of the section that it divides. `before` is the document as it was.
 */
export function placeSections(doc: Node, body: DocumentBody, before: Document): DocumentBody {
  const breaks = doc.children.filter(({ attrs }) => attrs.sectionBreakType).map(paragraphAttrs);
  const ends = body.content.filter(
    (block) => block.type === "paragraph" && block.sectionProperties,
  );
  if (breaks.length !== ends.length) return body;

  // An empty record would leave no trace in the file, and with it the break would go.
  const sections = [body.finalSectionProperties ?? { sectionStart: "nextPage" }];
  for (const { sectionProperties } of breaks.toReversed()) {
    sections.unshift(sectionProperties ?? sections[0] ?? {});
  }
  const started = sections.map((section, index) => {
    const type = breaks[index - 1]?.sectionBreakType;
    const isStarted = !type || startOf(section) === type;
    return isStarted ? section : deriveSection(section, { sectionStart: type });
  });
  const completed = keepHeaders(started, sectionsOf(before));
  const endings = new Map(ends.map((block, index) => [block, completed[index]]));
  return updateRecord(body, {
    content: body.content.map((block) => {
      const sectionProperties = endings.get(block);
      return block.type === "paragraph" && sectionProperties
        ? updateRecord(block, { sectionProperties })
        : block;
    }),
    finalSectionProperties:
      completed.at(-1) === sections.at(-1) ? body.finalSectionProperties : completed.at(-1),
  });
}
