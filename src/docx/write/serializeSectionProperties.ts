/*
 * Writes the `w:sectPr` of a section. Each part, such as page size, margins or columns, has a
 * function that returns its element, or an empty string when the section doesn't set it. The parts
 * are collected in a list, and children kept as raw XML are then slotted in among them. If nothing
 * remains, no `w:sectPr` is written.
 */
import type {
  EndnoteProperties,
  FootnoteProperties,
  HeaderFooterReference,
  SectionProperties,
} from "../../model/section";
import { childOrderOf, insertInOrder } from "./childOrder";
import { serializeBorder } from "./serializeParagraphFormatting";
import {
  attributes,
  element,
  elementOfAttributes,
  elementOfChildren,
  elementOfValue,
} from "./xmlText";

export function serializeSectionProperties(properties: SectionProperties | undefined): string {
  if (!properties) return "";
  const { headerReferences = [], footerReferences = [], unreadChildren = [] } = properties;
  // The list follows the order of the file, with header references ahead of footer references and
  // both ahead of the rest. Parts that are not set leave empty strings in it.
  const children = [
    ...headerReferences.map((reference) => serializeReference("w:headerReference", reference)),
    ...footerReferences.map((reference) => serializeReference("w:footerReference", reference)),
    serializeFootnoteProperties(properties.footnotePr),
    serializeEndnoteProperties(properties.endnotePr),
    elementOfValue("w:type", properties.sectionStart),
    serializePageSize(properties),
    serializePageMargins(properties),
    elementOfAttributes("w:paperSrc", {
      "w:first": properties.paperSrcFirst,
      "w:other": properties.paperSrcOther,
    }),
    serializePageBorders(properties),
    serializeLineNumbers(properties),
    serializeColumns(properties),
    serializeDocGrid(properties),
    elementOfValue("w:vAlign", properties.verticalAlign),
    properties.bidi ? "<w:bidi/>" : "",
    properties.titlePg ? "<w:titlePg/>" : "",
    properties.evenAndOddHeaders ? "<w:evenAndOddHeaders/>" : "",
  ];
  // Changes `children` in place, so it has to run before they are joined. A `w:pgNumType` goes
  // between `w:pgMar` and `w:cols`, because the place comes from the child order of `w:sectPr` and
  // not from where the child is in `unreadChildren`.
  for (const child of unreadChildren) insertInOrder(children, child, childOrderOf("w:sectPr"));
  return elementOfChildren("w:sectPr", children);
}

/** Without a relationship there is nothing to refer to. */
const serializeReference = (name: string, { type, rId }: HeaderFooterReference) =>
  rId && element(name, { "w:type": type, "r:id": rId });

/**
 * Footnotes and endnotes differ only in the name of the element. Without properties every child is
 * empty, and so is the result.
 */
const serializeNoteProperties = (
  name: string,
  properties: FootnoteProperties | EndnoteProperties | undefined,
): string =>
  elementOfChildren(name, [
    elementOfValue("w:pos", properties?.position),
    elementOfValue("w:numFmt", properties?.numFmt),
    elementOfValue("w:numStart", properties?.numStart),
    elementOfValue("w:numRestart", properties?.numRestart),
  ]);

export const serializeFootnoteProperties = (properties: FootnoteProperties | undefined) =>
  serializeNoteProperties("w:footnotePr", properties);
export const serializeEndnoteProperties = (properties: EndnoteProperties | undefined) =>
  serializeNoteProperties("w:endnotePr", properties);

/**
 * Portrait is what a page without `w:orient` has, so only landscape is written. Width and height
 * are written as given and not swapped for it.
 */
export const serializePageSize = ({ pageWidth, pageHeight, orientation }: SectionProperties) =>
  elementOfAttributes("w:pgSz", {
    "w:w": pageWidth,
    "w:h": pageHeight,
    "w:orient": orientation === "landscape" ? orientation : undefined,
  });

/**
 * A margin of 0 is a real value and is written; only those that are not set are left out.
 */
export const serializePageMargins = (properties: SectionProperties) =>
  elementOfAttributes("w:pgMar", {
    "w:top": properties.marginTop,
    "w:right": properties.marginRight,
    "w:bottom": properties.marginBottom,
    "w:left": properties.marginLeft,
    "w:header": properties.headerDistance,
    "w:footer": properties.footerDistance,
    "w:gutter": properties.gutter,
  });

/**
 * Uses `serializeBorder`, so a side of style "none" writes nothing here, where a paragraph would
 * get `nil`. The settings for display, offset and order matter only with a line: if no side has
 * one, the empty `borders` is returned and they go unwritten.
 */
export function serializePageBorders({ pageBorders }: SectionProperties): string {
  const borders = [
    serializeBorder(pageBorders?.top, "top"),
    serializeBorder(pageBorders?.left, "left"),
    serializeBorder(pageBorders?.bottom, "bottom"),
    serializeBorder(pageBorders?.right, "right"),
  ].join("");
  return (
    borders &&
    element(
      "w:pgBorders",
      {
        "w:display": pageBorders?.display,
        "w:offsetFrom": pageBorders?.offsetFrom,
        "w:zOrder": pageBorders?.zOrder,
      },
      borders,
    )
  );
}

export const serializeLineNumbers = ({ lineNumbers }: SectionProperties) =>
  elementOfAttributes("w:lnNumType", {
    "w:countBy": lineNumbers?.countBy,
    "w:start": lineNumbers?.start,
    "w:distance": lineNumbers?.distance,
    "w:restart": lineNumbers?.restart,
  });

export function serializeColumns(properties: SectionProperties): string {
  const { columnCount, columnSpace, equalWidth, separator, columns = [] } = properties;
  // A column space alone is not enough to write columns: there must be a count above 0 or at least
  // one column.
  if (!columnCount && columns.length === 0) return "";
  // A count of 1 is the default and is left out, so count 1 with space 720 gives `<w:cols
  // w:space="720"></w:cols>`. `equalWidth: false` is written as 0, since it differs from not being
  // set.
  const text = attributes({
    "w:num": columnCount && columnCount > 1 ? columnCount : undefined,
    "w:space": columnSpace,
    "w:equalWidth": equalWidth == null ? undefined : Number(equalWidth),
    "w:sep": separator && "1",
  });
  const content = columns.map(({ width, space }) =>
    element("w:col", { "w:w": width, "w:space": space }),
  );
  // Still empty when the count is 1 and nothing else is set, as neither an attribute nor a column
  // is left to write. One column without sizes does count, as `<w:col/>`.
  return text || content.length > 0 ? `<w:cols${text}>${content.join("")}</w:cols>` : "";
}

/**
 * A section without a grid has undefined for each attribute, and then the element is left out.
 */
export const serializeDocGrid = ({ docGrid }: SectionProperties) =>
  elementOfAttributes("w:docGrid", {
    "w:type": docGrid?.type,
    "w:linePitch": docGrid?.linePitch,
    "w:charSpace": docGrid?.charSpace,
  });
