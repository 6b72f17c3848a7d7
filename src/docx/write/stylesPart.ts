/*
 * Builds the whole `w:styles` part: the declaration, the root with its namespace, the document
 * defaults and then the styles in the order given. A style and each conditional part of a table
 * style get their formatting from the same function. `original` goes along to all of them, since
 * paragraph and table properties pass through its `inOrder`.
 */
import type { ConditionalTableStyle, Style, StyleDefinitions } from "../../model/styleDefinitions";
import { buildNamespaceDeclarations, NAMESPACES } from "./namespaces";
import type { Original } from "./original";
import { XML_DECLARATION } from "./serializeDocument";
import { serializeParagraphFormatting } from "./serializeParagraphFormatting";
import {
  serializeTableCellFormatting,
  serializeTableFormatting,
  serializeTableRowFormatting,
} from "./serializeTableFormatting";
import { addPlainColors, serializeTextFormatting } from "./serializeTextFormatting";
import { element, elementOfChildren, elementOfValue } from "./xmlText";

/** The style sheet of a document that was made here. */
export const serializeStylesPart = (
  { docDefaults = {}, styles }: StyleDefinitions,
  original: Original,
): string =>
  `${XML_DECLARATION}\n<w:styles ${buildNamespaceDeclarations({ w: NAMESPACES.w })}>${[
    elementOfChildren("w:docDefaults", [
      elementOfChildren("w:rPrDefault", [serializeTextFormatting(docDefaults.rPr)]),
      elementOfChildren("w:pPrDefault", [paragraphProperties(docDefaults, original)]),
    ]),
    ...styles.map((style) => serializeStyle(style, original)),
  ].join("")}</w:styles>`;

/**
 * Only `pPr` is read, so document defaults, styles and conditional parts all fit.
 */
const paragraphProperties = ({ pPr }: Pick<Style, "pPr">, original: Original) =>
  original.inOrder("w:pPr", serializeParagraphFormatting(pPr));

/**
 * A style without a name is called by its id. A `uiPriority` of 0 is written, while the flags
 * appear only when on. The conditional parts come last, behind the style's own formatting.
 */
export const serializeStyle = (style: Style, original: Original): string =>
  element(
    "w:style",
    {
      "w:type": style.type,
      "w:default": style.default ? "1" : undefined,
      "w:styleId": style.styleId,
    },
    [
      elementOfValue("w:name", style.name || style.styleId),
      elementOfValue("w:basedOn", style.basedOn),
      elementOfValue("w:next", style.next),
      elementOfValue("w:link", style.link),
      style.hidden ? "<w:hidden/>" : "",
      elementOfValue("w:uiPriority", style.uiPriority),
      style.semiHidden ? "<w:semiHidden/>" : "",
      style.unhideWhenUsed ? "<w:unhideWhenUsed/>" : "",
      style.qFormat ? "<w:qFormat/>" : "",
      style.personal ? "<w:personal/>" : "",
      serializeFormatting(style, original),
      ...(style.tblStylePr ?? []).map((part) =>
        element("w:tblStylePr", { "w:type": part.type }, serializeFormatting(part, original)),
      ),
    ].join(""),
  );

/**
 * The schema wants this order: paragraph, text, table, row, cell. addPlainColors works on finished
 * text, so `<w:color w:themeColor="accent1"/>` becomes `<w:color w:val="auto"
 * w:themeColor="accent1"/>`.
 */
const serializeFormatting = (part: Omit<ConditionalTableStyle, "type">, original: Original) =>
  [
    paragraphProperties(part, original),
    addPlainColors(serializeTextFormatting(part.rPr)),
    original.inOrder("w:tblPr", serializeTableFormatting(part.tblPr)),
    serializeTableRowFormatting(part.trPr),
    serializeTableCellFormatting(part.tcPr),
  ].join("");
