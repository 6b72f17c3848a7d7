import type { Node, Slice } from "prosemirror-model";
import { recordsIn } from "../../../docx/save/records";
import { findNumberStyle } from "../../../docx/write/notesPart";
import { definedFields } from "../../../model/definedFields";
import { type Definitions, NO_STYLES } from "../../../model/definitions";
import type { Document, DocxPackage } from "../../../model/document";
import type { ParagraphFormatting, TextFormatting } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import { createNumberingMap } from "../../../model/numberingMap";
import { remember } from "../../../model/remember";
import type { Style } from "../../../model/styleDefinitions";
import { mapNodes } from "../../schema/base/mapNodes";
import { markAttrs } from "../../schema/base/markAttrs";
import { paragraphAttrs, tableAttrs } from "../../schema/base/nodeAttrs";
import { noteMarkOf } from "../../schema/marks/noteNumbers";
import { schema } from "../../schema/schema";
import { originOf } from "./blockOrigins";
import { EditorLists, numberAsInDocument, withoutListIndents } from "./editorLists";
import { paragraphAttrsToFormatting } from "./paragraphFormatting";
import { resolverOf } from "./styleResolver";

// A chapter names styles, lists and notes that another book does not have. So each copied node takes along
// what it names, and keeps in the other book what was missing there (`fitDefinitions`). That comes and
// goes with the text, also by Undo, and every report adds it to the document (`addDefinitions`).

/** What a copied node names. */
export type CopiedDefinitions = Definitions &
  Readonly<{
    /** Tells whether the text comes back into its own book. */
    book: string;
    /** What a paragraph says itself, beside its style and its list. */
    formatting?: ParagraphFormatting;
    /** What its text has without formatting of its own. */
    inherited?: TextFormatting | undefined;
  }>;

/** Copied text with all that it names in its document. */
export function withDefinitions(slice: Slice, { package: parts }: Document, book: string): Slice {
  const findNamed = createFinder(parts);
  const resolver = resolverOf(parts.styles ?? NO_STYLES);
  const lists = new EditorLists(parts.numbering);
  /** Of most paragraphs in a book it is the same, and then one record for all. */
  const described = new Map<string, CopiedDefinitions>();
  const describeText = (formatting: ParagraphFormatting): CopiedDefinitions => {
    const key = JSON.stringify(formatting);
    const inherited = resolver.resolveParagraphStyle(formatting.styleId).runFormatting;
    const known = described.get(key) ?? { ...findNamed(formatting), formatting, inherited, book };
    described.set(key, known);
    return known;
  };
  const describe = (node: Node): CopiedDefinitions | undefined => {
    const note = noteMarkOf(node);
    if (note) {
      const { id, noteType } = markAttrs<"footnoteRef">(note);
      const list = `${noteType}s` as const;
      const own = parts[list]?.find((one) => String(one.id) === id);
      const styleId = findNumberStyle(parts.styles, noteType)?.styleId;
      return own && { ...findNamed([own, { styleId }]), [list]: [own], book };
    }
    if (node.type === schema.nodes.table) {
      return { ...findNamed({ styleId: tableAttrs(node).styleId }), book };
    }
    if (node.type !== schema.nodes.paragraph) return undefined;

    const attrs = paragraphAttrs(node);
    const loaded = originOf(node)?.nodes.find(({ type }) => type === node.type);
    const own = paragraphAttrsToFormatting(attrs, resolver, loaded && paragraphAttrs(loaded));
    const inDocument = numberAsInDocument(own, attrs, lists);
    const { numPr, ...others } = withoutListIndents(inDocument, lists) ?? {};
    const style = resolver.resolveParagraphStyle(others.styleId);
    const isListOfStyle = formattingEquals(numPr, style.paragraphFormatting?.numPr);
    return describeText(definedFields({ ...others, numPr: isListOfStyle ? undefined : numPr }));
  };
  return mapNodes(slice, (node) => {
    const named = describe(node);
    return named ? define(node, named) : node;
  });
}

/** Finds what records name, such as a paragraph's formatting or a note, in the order in which they do. */
function createFinder({ styles, numbering }: DocxPackage): (records: object) => Definitions {
  const resolver = resolverOf(styles ?? NO_STYLES);
  const lists = createNumberingMap(numbering);
  const nums = new Map(numbering.nums.map((num) => [num.numId, num]));
  /** With all that it is based on, which may look different in another book. */
  const makeWhole = remember((style: Style): Style => {
    const { basedOn, link, ...own } = style;
    if (style.type !== "paragraph") return own;
    const { paragraphFormatting, runFormatting } = resolver.resolveParagraphStyle(style.styleId);
    return definedFields<Style>({ ...own, pPr: paragraphFormatting, rPr: runFormatting });
  });
  return (records) => {
    const named = [...recordsIn(records)];
    const ownStyles = named.flatMap((record) => {
      const style = "styleId" in record && resolver.getStyle(String(record.styleId));
      return style ? makeWhole(style) : [];
    });
    const listsOfStyles = ownStyles.flatMap(({ pPr }) => pPr?.numPr ?? []);
    const found = [...named, ...listsOfStyles].flatMap((record) => {
      const num = "numId" in record && nums.get(Number(record.numId));
      if (!num) return [];
      // A definition may leave its levels to another one.
      const { definitionId = num.abstractNumId } = lists.getSequence(num.numId) ?? {};
      const abstract = lists.getAbstract(definitionId);
      if (!abstract) return [];
      const { styleLink, numStyleLink, ...whole } = abstract;
      return { num: { ...num, abstractNumId: definitionId }, abstract: whole };
    });
    return {
      styles: ownStyles,
      abstractNums: found.map(({ abstract }) => abstract),
      nums: found.map(({ num }) => num),
    };
  };
}

/** What a node brought along. */
export function definitionsOf(node: Node): Definitions | null {
  const note = noteMarkOf(node);
  return note ? markAttrs<"footnoteRef">(note).definitions : (node.attrs._definitions ?? null);
}

/** The node with what it brings along; itself when it can bring nothing. */
export function define(node: Node, definitions: Definitions | CopiedDefinitions | null): Node {
  const note = noteMarkOf(node);
  if (note) {
    const defined = note.type.create({ ...note.attrs, definitions });
    return node.mark(defined.addToSet(note.removeFromSet(node.marks)));
  }
  if (!("_definitions" in node.attrs)) return node;
  return node.type.create({ ...node.attrs, _definitions: definitions }, node.content);
}

/** All that a block and the nodes in it brought along. */
export const findDefinitions = remember((block: Node): readonly Definitions[] => {
  const found: Definitions[] = [];
  const add = (node: Node) => {
    const own = definitionsOf(node);
    if (own) found.push(own);
  };
  add(block);
  block.descendants(add);
  return found;
});
