/*
 * Binds the toolkit's schema type to fixed lists of node and mark names, so a misspelt name fails
 * to compile.
 */
import type { Schema } from "prosemirror-model";

/**
 * Names alone: one without a node spec in the schema still compiles, but is undefined at run time.
 */
export type NodeName =
  | "doc"
  | "text"
  | "paragraph"
  | "hardBreak"
  | "tab"
  | "image"
  | "textBox"
  | "shape"
  | "horizontalRule"
  | "pageBreak"
  | "field"
  | "sdt"
  | "math"
  | "object"
  | "table"
  | "tableRow"
  | "tableCell"
  | "tableHeader";

/**
 * Order here means nothing; marks nest by their order in the schema's spec.
 */
export type MarkName =
  | "bold"
  | "italic"
  | "underline"
  | "strike"
  | "textColor"
  | "highlight"
  | "fontSize"
  | "fontFamily"
  | "superscript"
  | "subscript"
  | "hyperlink"
  | "allCaps"
  | "smallCaps"
  | "footnoteRef"
  | "characterSpacing"
  | "emboss"
  | "imprint"
  | "textShadow"
  | "emphasisMark"
  | "textOutline"
  | "comment"
  | "insertion"
  | "deletion";

/** The schema with its types by name, so that `schema.nodes.paragraph` needs no check. */
export type EditorSchema = Schema<NodeName, MarkName>;
