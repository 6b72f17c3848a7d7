/*
 * Walks a parsed document from its blocks down to single text items and collects the names that
 * `TEMPLATE_VARIABLE_REGEX` captures there. Body and notes share the path from paragraph through
 * item to run, while table cells lead back to block content, so nested tables are searched as
 * well. `detectVariablesDetailed` runs these walks, adds what only the document's own
 * `templateVariables` list knows, and derives the sorted lists and the total from the outcome.
 */
import type { BlockContent, Document, DocumentBody, Endnote, Footnote } from "../../model/document";
import {
  type ComplexField,
  type Hyperlink,
  isRun,
  type Paragraph,
  type ParagraphContent,
  type Run,
  type SimpleField,
} from "../../model/paragraph";
import { TEMPLATE_VARIABLE_REGEX } from "../../model/read/templateVariables";
import type { Table, TableCell } from "../../model/table";

/**
 * Finds the placeholders of templates, such as `{first_name}`. Lists of names are in document order
 * and name a variable as often as it occurs, unless they say otherwise.
 */

export type VariableOccurrence = Readonly<{
  name: string;
  location: "body" | "footnote" | "endnote";
}>;

export type VariableDetectionResult = Readonly<{
  /** Sorted, each once; so are the lists by location. */
  variables: readonly string[];
  /**
   * Counts repeats: the same name at two places adds 2.
   */
  totalOccurrences: number;
  /** Headers, footers and text boxes are not searched. */
  byLocation: Readonly<
    Record<
      "body" | "headers" | "footers" | "footnotes" | "endnotes" | "textBoxes",
      readonly string[]
    >
  >;
  /**
   * Body first, then footnotes, then endnotes, and at the end the names that came from
   * `templateVariables` alone.
   */
  occurrences: readonly VariableOccurrence[];
}>;

/** The names of a document's placeholders, sorted, each once. */
export const detectVariables = (document: Document): readonly string[] =>
  detectVariablesDetailed(document).variables;

export function detectVariablesDetailed({
  package: { document: body, footnotes = [], endnotes = [] },
  templateVariables = [],
}: Document): VariableDetectionResult {
  // The walks return bare names, so each place is searched separately to keep its location known.
  const [inBody, inFootnotes, inEndnotes] = [
    detectVariablesInBody(body),
    detectVariablesInNotes(footnotes),
    detectVariablesInNotes(endnotes),
  ];
  // Keeps a name that a walk has met, wherever it was, from being counted again. If the walks
  // yield "a" twice and `templateVariables` holds "a" and "b", only "b" is added and the total is
  // 3.
  const found = new Set([...inBody, ...inFootnotes, ...inEndnotes]);
  const at = (location: VariableOccurrence["location"], names: readonly string[]) =>
    names.map((name) => ({ name, location }));
  const occurrences = [
    ...at("body", inBody),
    ...at("footnote", inFootnotes),
    ...at("endnote", inEndnotes),
    // The reader also finds those that are spread over several runs.
    ...at(
      "body",
      templateVariables.filter((name) => !found.has(name)),
    ),
  ];
  // The lists by location come from the walks alone, so a name added from `templateVariables`
  // appears in `variables` and `occurrences` but not under `body`.
  return {
    variables: sortedNames(occurrences.map(({ name }) => name)),
    totalOccurrences: occurrences.length,
    byLocation: {
      body: sortedNames(inBody),
      headers: [],
      footers: [],
      footnotes: sortedNames(inFootnotes),
      endnotes: sortedNames(inEndnotes),
      textBoxes: [],
    },
    occurrences,
  };
}

/** By their UTF-16 units: capitals before small letters. */
const sortedNames = (names: readonly string[]) => [...new Set(names)].sort();

export const detectVariablesInBody = ({ content }: DocumentBody): string[] =>
  detectVariablesInBlockContent(content);

/**
 * Calls itself by way of table and cell, which is how a table within a table is reached.
 */
export const detectVariablesInBlockContent = (blocks: readonly BlockContent[]): string[] =>
  blocks.flatMap((block) =>
    block.type === "paragraph" ? detectVariablesInParagraph(block) : detectVariablesInTable(block),
  );

export const detectVariablesInNotes = (notes: readonly (Footnote | Endnote)[]): string[] =>
  notes.flatMap(({ content }) => content.flatMap(detectVariablesInParagraph));

export const detectVariablesInTable = ({ rows }: Table): string[] =>
  rows.flatMap(({ cells }) => cells.flatMap(detectVariablesInCell));

export const detectVariablesInCell = ({ content }: TableCell): string[] =>
  detectVariablesInBlockContent(content);

export const detectVariablesInParagraph = ({ content }: Paragraph): string[] =>
  content.flatMap(detectVariablesInItem);

/**
 * Kinds of content without a case yield no names and raise no error, so a new kind that can hold
 * text needs a case here to be searched.
 */
function detectVariablesInItem(item: ParagraphContent): string[] {
  switch (item.type) {
    case "run":
      return detectVariablesInRun(item);
    case "hyperlink":
      return detectVariablesInHyperlink(item);
    case "simpleField":
      return detectVariablesInSimpleField(item);
    case "complexField":
      return detectVariablesInComplexField(item);
    default:
      return [];
  }
}

export const detectVariablesInHyperlink = ({ children }: Hyperlink): string[] =>
  children.filter(isRun).flatMap(detectVariablesInRun);

/**
 * The instruction is a plain string and is searched before the shown content: ` DOCVARIABLE {code}
 * ` around the text `{Zeta}` gives "code", then "Zeta".
 */
export const detectVariablesInSimpleField = ({ instruction, content }: SimpleField): string[] => [
  ...extractVariablesFromText(instruction),
  ...content.flatMap(detectVariablesInRun),
];

export const detectVariablesInComplexField = ({ fieldCode, fieldResult }: ComplexField): string[] =>
  [...fieldCode, ...fieldResult].flatMap(detectVariablesInRun);

/**
 * Each text item is matched by itself, so a placeholder that is cut between two items or runs is
 * not seen here.
 */
export const detectVariablesInRun = ({ content }: Run): string[] =>
  content.flatMap((item) => (item.type === "text" ? extractVariablesFromText(item.text) : []));

/**
 * `matchAll` needs a pattern with the global flag and works on a copy of it, so calls do not
 * disturb each other through the shared constant. The first element of a match, the text with its
 * braces, is skipped in favour of the captured name.
 */
export const extractVariablesFromText = (text = ""): string[] =>
  [...text.matchAll(TEMPLATE_VARIABLE_REGEX)].flatMap(([, name]) => name ?? []);
