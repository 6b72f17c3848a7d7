/*
 * Turns the inline records of a paragraph, such as runs, links, tracked changes, content controls,
 * fields and equations, into editor nodes. Formatting becomes marks on the way down: a run's marks
 * come from its paragraph's formatting, its character style and its own formatting, and each link
 * or change around it then adds a mark to the finished nodes. Changes may hold runs, links and
 * further changes, so their conversion calls itself. Nothing is stored between calls, and content
 * without a node simply gives an empty list.
 */
import type { Mark, Node } from "prosemirror-model";
import { readEmbeddedObject } from "../../../model/embeddedObject";
import type { TextFormatting, TrackedChangeInfo } from "../../../model/formatting";
import {
  type ChangeableContent,
  type ComplexField,
  type Hyperlink,
  type InlineSdt,
  kindOf,
  type MathEquation,
  type Run,
  type RunContent,
  type SimpleField,
  type TrackedChange,
} from "../../../model/paragraph";
import { readPositionTab } from "../../../model/positionTab";
import { nearestCharacter } from "../../../model/symbolCharacter";
import { withOwnEmphasis } from "../../schema/marks/styleMarks";
import { schema } from "../../schema/schema";
import { convertModelImage, convertShape, isTextBox } from "./drawingToNode";
import { joinParts } from "./fieldParts";
import { mergeTextFormatting, type StyleResolver } from "./styleResolver";
import { textFormattingToMarks } from "./textMarks";

const { nodes, marks: markTypes } = schema;

// How the hyphens of the file format that are no characters stand in the text.
export const NO_BREAK_HYPHEN = "\u2011";
/**
 * On the way back text is split at both hyphen characters into records of their own, also where
 * the author typed them.
 */
export const SOFT_HYPHEN = "\u00ad";

/** Hidden text has no place on the pages, and so none in the editing document. */
export const isHidden = (run: Run) => run.formatting?.hidden === true;

/** The nodes of a run. `base` is what the run inherits from its paragraph. */
export function convertRun(
  run: Run,
  base: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): Node[] {
  if (isHidden(run)) return [];
  const marks = marksOfRun(run, base, resolver);
  return run.content.flatMap((item) => convertRunContent(item, marks));
}

/** The character style gives only what it says itself: the defaults are already in `base`. */
function marksOfRun(
  { formatting }: Run,
  base: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): readonly Mark[] {
  // Without formatting of its own a run names no style either, so what it inherits is all there
  // is.
  if (!formatting) return textFormattingToMarks(base);
  const style = resolver?.getRunStyleOwnProperties(formatting.styleId);
  // The order matters: the style goes over the paragraph's formatting, and the run's own
  // formatting over both.
  const merged = mergeTextFormatting(mergeTextFormatting(base, style), formatting);
  // Shading that the run names itself is taken as it stands; the merged one serves only where it
  // names none.
  const { shading = merged?.shading } = formatting;
  return withOwnEmphasis(textFormattingToMarks({ ...merged, shading }), ({ type }) => {
    const field = type === markTypes.bold ? "bold" : "italic";
    // True only where the paragraph already gives the emphasis and the style or run gives it too.
    // With a bold `base`, a run that says bold yields true for bold, one that says only italic
    // yields false.
    return Boolean(base?.[field] && (style?.[field] || formatting[field]));
  });
}

/** Nothing for what has no place in the editing document, such as field characters. */
export function convertRunContent(item: RunContent, marks: readonly Mark[]): readonly Node[] {
  switch (item.type) {
    case "text":
      // ProseMirror throws on an empty text node, so empty text gives none.
      return item.text ? [schema.text(item.text, marks)] : [];
    case "softHyphen":
      return [schema.text(SOFT_HYPHEN, marks)];
    case "noBreakHyphen":
      return [schema.text(NO_BREAK_HYPHEN, marks)];
    case "tab":
      return [nodes.tab.create(null, null, marks)];
    case "break":
      // Only line breaks become nodes here. They get no formatting marks, but a link or change
      // around them still adds its own.
      return !item.breakType || item.breakType === "textWrapping" ? [nodes.hardBreak.create()] : [];
    case "drawing":
      return [convertModelImage(item.image)];
    case "shape":
      return isTextBox(item.shape) ? [] : [convertShape(item.shape)];
    case "footnoteRef":
    case "endnoteRef": {
      const id = String(item.id);
      const noteType = item.type === "footnoteRef" ? "footnote" : "endnote";
      // The id is both the text and an attribute of the mark: note 12 shows "12". `inlineNodesOf`
      // compares the two to find text typed beside the number, so they have to agree. Endnotes use
      // the same mark and differ by `noteType`.
      return [schema.text(id, [...marks, markTypes.footnoteRef.create({ id, noteType })])];
    }
    case "symbol":
      return [schema.text(nearestCharacter(item), marks)];
    case "rawXml": {
      const position = readPositionTab(item.xml);
      if (position) return [nodes.tab.create({ position }, null, marks)];
      const object = readEmbeddedObject(item.xml);
      return object ? [nodes.object.create(object)] : [];
    }
    case "fieldChar":
    case "instrText":
      return [];
  }
}

export function convertHyperlink(
  hyperlink: Hyperlink,
  base: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): Node[] {
  const { href, anchor, tooltip = null, rId = null } = hyperlink;
  // An address wins over an anchor; with the anchor "top" alone the target is "#top".
  const target = href || (anchor ? `#${anchor}` : "");
  const mark = markTypes.hyperlink.create({ href: target, tooltip, rId });
  // Children other than runs get no node.
  const runs = hyperlink.children.filter((child) => child.type === "run");
  return withMark(
    mark,
    runs.flatMap((run) => convertRun(run, base, resolver)),
  );
}

/** Of several changes of one kind the outermost is shown. */
export const convertTrackedChange = (
  { info, content }: TrackedChange,
  markName: "insertion" | "deletion",
  base: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): Node[] => withMark(revisionMark(markName, info), convertChangeable(content, base, resolver));

function revisionMark(markName: "insertion" | "deletion", info: TrackedChangeInfo): Mark {
  const { id, author, date = null } = info;
  return markTypes[markName].create({ revisionId: id, author, date });
}

export function convertInlineSdt(
  { properties, content }: InlineSdt,
  base: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): Node {
  const { listItems, ...attrs } = properties;
  // The list is stored as a JSON string. Without a list the value is undefined, for which
  // ProseMirror takes the attribute's default.
  return nodes.sdt.create(
    { ...attrs, listItems: listItems && JSON.stringify(listItems) },
    convertChangeable(content, base, resolver),
  );
}

const convertChangeable = (
  items: readonly ChangeableContent[],
  base: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): Node[] =>
  items.flatMap((item) => {
    if (item.type === "run") return convertRun(item, base, resolver);
    if (item.type === "hyperlink") return convertHyperlink(item, base, resolver);
    // What is neither run nor link is a change; `kindOf` brings it down to one of the two marks.
    return convertTrackedChange(item, kindOf(item), base, resolver);
  });

/**
 * Inner marks are on the nodes before outer ones are added, and `addToSet` replaces a mark of the
 * same type. So insertion 2 inside insertion 1 ends with revision 1.
 */
const withMark = (mark: Mark, inline: readonly Node[]) =>
  inline.map((node) => node.mark(mark.addToSet(node.marks)));

/**
 * A field becomes a single node without content, whatever the number of its runs. Their text and
 * differing formats are joined into its attributes and marks by `joinParts`.
 */
export function convertField(
  field: SimpleField | ComplexField,
  base: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): Node {
  const { fieldType, instruction, fldLock = false, dirty = false } = field;
  const isSimple = field.type === "simpleField";
  const runs = isSimple ? field.content : field.fieldResult;
  // Only text counts; a tab or break in the result adds nothing.
  const convertPart = (run: Run) => ({
    text: run.content.map((item) => (item.type === "text" ? item.text : "")).join(""),
    marks: marksOfRun(run, base, resolver),
  });
  const parts = runs.map(convertPart).filter(({ text }) => text);
  // A field without text still needs a look: that of its first run with formatting, else what a
  // plain run would inherit.
  const emptyRun = runs.find((run) => run.formatting) ?? { type: "run", content: [] };
  const { attrs, marks } = joinParts(parts.length > 0 ? parts : [convertPart(emptyRun)]);
  const fieldKind = isSimple ? "simple" : "complex";
  return nodes.field.create(
    { fieldType, instruction, ...attrs, fieldKind, fldLock, dirty },
    null,
    marks,
  );
}

export const convertMathEquation = ({ display, ommlXml, plainText = "" }: MathEquation): Node =>
  nodes.math.create({ display, ommlXml, plainText });
