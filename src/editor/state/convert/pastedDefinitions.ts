/*
 * Makes pasted text at home in another document. `fitInto` compares the definitions that came with
 * the text with those of the book and gives two functions: `rename` puts the book's ids into any
 * value, and `adopt` picks what the book lacks. The adopted definitions are joined with the book's
 * own before any node is touched, because paragraphs are then computed anew against both. Each
 * node that brought definitions is refitted as a paragraph, table or note and carries on with just
 * the adopted ones.
 */
import { type Mark, type Node, Slice } from "prosemirror-model";
import { recordsIn, replaceRecords } from "../../../docx/save/records";
import { definedFields } from "../../../model/definedFields";
import { addDefinitions, type Definitions, NO_STYLES } from "../../../model/definitions";
import type { Document, DocxPackage } from "../../../model/document";
import type { FontFamily } from "../../../model/formatting";
import { mergeFonts } from "../../../model/mergeFormatting";
import { createNumberingMap } from "../../../model/numberingMap";
import { applyNumbering } from "../../../model/read/parseParagraph";
import { remember } from "../../../model/remember";
import type { Style } from "../../../model/styleDefinitions";
import { mapNodes } from "../../schema/base/mapNodes";
import { tableAttrs } from "../../schema/base/nodeAttrs";
import { mapMarks } from "../../schema/marks/mapMarks";
import { noteMarkOf } from "../../schema/marks/noteNumbers";
import { restyleMarks } from "../../schema/marks/styleMarks";
import { schema } from "../../schema/schema";
import {
  type CopiedDefinitions,
  define,
  definitionsOf,
  findDefinitions,
} from "./copiedDefinitions";
import { switchedOff } from "./paragraphFormatting";
import { paragraphFormattingToAttrs } from "./paragraphToNode";
import { resolverOf } from "./styleResolver";
import { textFormattingToMarks } from "./textMarks";

/**
 * Fits text that was copied `withDefinitions` into a document. In another book lists and notes get new
 * numbers, and of the styles that both have that book's hold.
 */
export function fitDefinitions(slice: Slice, { package: parts }: Document, book: string): Slice {
  const copied = slice.content.content.flatMap(findDefinitions).filter(isCopied);
  // This also holds when nothing was copied with definitions; the slice then returns as it came.
  // Text from the same book only loses the definitions it carried, since its ids hold already.
  if (copied.every((one) => one.book === book)) {
    return copied.length > 0 ? mapNodes(slice, (node) => define(node, null)) : slice;
  }
  const { rename, adopt } = fitInto(parts, copied);
  const added = copied.flatMap((one) => adopt(one) ?? []);
  const { styles = NO_STYLES, numbering } = addDefinitions(parts, added);
  const resolver = resolverOf(styles);
  const context = {
    styles: new Map(styles.styles.map((style) => [style.styleId, style])),
    numbering: createNumberingMap(numbering),
  };

  /** The paragraph as if it had been read with the book. */
  const fitParagraph = (node: Node, { formatting, inherited }: CopiedDefinitions): Node => {
    const paragraph = { type: "paragraph", content: [] } as const;
    // Renaming comes first, because `context` knows the lists under their new numbers only.
    const read = applyNumbering(rename(formatting), context);
    // These belong to the single paragraph and not to its look, so the node keeps its own values
    // for them.
    const { paraId, textId, markChange, sectionBreakType, sectionProperties, ...look } =
      paragraphFormattingToAttrs({ ...paragraph, ...read }, resolver);
    const change = {
      before: textFormattingToMarks(inherited),
      after: textFormattingToMarks(resolver.resolveParagraphStyle(look.styleId).runFormatting),
    };
    // A mark that the copied style gave is not the text's own and may change with the style. The
    // others are added again at the end, on top of what the style here gives. If the old style was
    // bold and a word is bold and italic, only the italics are carried over as its own.
    const text = mapMarks(new Slice(node.content, 0, 0), ({ marks }) =>
      marks
        .filter((mark) => !mark.isInSet(change.before))
        .reduce((all, own) => withNamedFont(own).addToSet(all), restyleMarks(marks, change)),
    );
    // Its number is counted anew with the next report.
    const listMarker = node.attrs.listMarker ?? look.listMarker;
    return node.type.create({ ...node.attrs, ...look, listMarker }, text.content);
  };
  const fitTable = (node: Node): Node => {
    const { styleId, _originalFormatting } = tableAttrs(node);
    const attrs = { ...node.attrs, ...rename({ styleId, _originalFormatting }) };
    return node.type.create(attrs, node.content);
  };
  return mapNodes(slice, (node) => {
    const definitions = definitionsOf(node);
    if (!definitions || !isCopied(definitions)) return node;
    const own = adopt(definitions);
    const note = noteMarkOf(node);
    if (note) {
      // `adopt` has already numbered the note. The text of a note reference is its id, so both the
      // mark and the text are replaced.
      const id = String((own?.footnotes ?? own?.endnotes)?.[0]?.id);
      const mark = note.type.create({ ...note.attrs, id, copyOf: null, definitions: own });
      return schema.text(id, mark.addToSet(note.removeFromSet(node.marks)));
    }
    const isTable = node.type === schema.nodes.table;
    return define(isTable ? fitTable(node) : fitParagraph(node, definitions), own);
  });
}

const isCopied = (definitions: Definitions): definitions is CopiedDefinitions =>
  "book" in definitions;

/** Tells what arriving definitions are called in a book, and which of them it lacks. */
function fitInto(parts: DocxPackage, copied: readonly CopiedDefinitions[]) {
  const { styles: { styles = [], docDefaults } = {}, numbering } = parts;
  const arriving = copied.flatMap((one) => one.styles ?? []);
  const { styleIds, missing } = nameStyles(arriving, styles);
  const usual = resolverOf(parts.styles ?? NO_STYLES).getDefaultParagraphStyle();
  const numIds = renumber(
    copied.flatMap(({ nums = [] }) => nums.map(({ numId }) => numId)),
    numbering.nums.map(({ numId }) => numId),
  );
  const abstractIds = renumber(
    copied.flatMap(({ abstractNums = [] }) => abstractNums.map((one) => one.abstractNumId)),
    numbering.abstractNums.map((one) => one.abstractNumId),
  );
  // Counting `LAST_LINE_ID` as taken keeps new notes off the low ids: in a book with notes 1 to 3
  // the first one that arrives gets 10.
  const renumberNotes = (list: "footnotes" | "endnotes") =>
    renumber(
      copied.flatMap((one) => one[list]?.map(({ id }) => id) ?? []),
      [LAST_LINE_ID, ...(parts[list]?.map(({ id }) => id) ?? [])],
    );
  const [footnoteIds, endnoteIds] = [renumberNotes("footnotes"), renumberNotes("endnotes")];

  // Goes by field name, wherever the field stands in a value. A list number that did not arrive
  // with its list becomes 0, which means no list, and not the number of some other list of this
  // book.
  const fields = new Map<string, (value: never) => unknown>([
    ["styleId", (id) => styleIds.get(id)],
    // Behind a title that came alone the book's usual text follows.
    ["next", (id) => styleIds.get(id) ?? usual?.styleId],
    ["abstractNumId", (id) => abstractIds.get(id)],
    ["numId", (id) => numIds.get(id) ?? 0],
    ["fontFamily", withoutTheme],
  ]);
  const rename = <Value>(value: Value): Value =>
    replaceRecords(value, (record) => {
      const renamed = Object.entries(record).flatMap(([field, old]) => {
        const change = fields.get(field);
        return change ? [[field, change(old as never)]] : [];
      });
      if (renamed.length === 0) return record;
      return definedFields({ ...record, ...Object.fromEntries(renamed) });
    });
  /** Says itself that it does without what this book gives every paragraph. */
  const overDefaults = (style: Style): Style =>
    style.type === "paragraph"
      ? { ...style, pPr: { ...switchedOff(docDefaults?.pPr), ...style.pPr } }
      : style;
  const adopt = remember(
    ({ styles: own = [], footnotes, endnotes, formatting, ...lists }: CopiedDefinitions) => {
      // The filters here compare the ids that arrived, so `rename` may only run on the finished
      // result.
      const added = own.filter(({ styleId }) => missing.has(styleId)).map(overDefaults);
      // Not the list of a style that holds as it is here.
      const needed = new Set(
        [...recordsIn([added, footnotes, endnotes, formatting])].map(
          (one) => "numId" in one && one.numId,
        ),
      );
      const nums = lists.nums?.filter(({ numId }) => needed.has(numId));
      const abstracts = new Set(nums?.map(({ abstractNumId }) => abstractNumId));
      // Notes get their numbers here, since their field is called `id`, which `rename` does not
      // know.
      const all = {
        styles: added,
        nums,
        abstractNums: lists.abstractNums?.filter((one) => abstracts.has(one.abstractNumId)),
        footnotes: footnotes?.map((note) => ({ ...note, id: footnoteIds.get(note.id) ?? 0 })),
        endnotes: endnotes?.map((note) => ({ ...note, id: endnoteIds.get(note.id) ?? 0 })),
      };
      // Empty lists are left out. Text whose styles all exist here, with no list or note, gives
      // null.
      const filled = Object.entries(all).filter(([, list]) => list?.length);
      return filled.length > 0 ? rename<Definitions>(Object.fromEntries(filled)) : null;
    },
  );
  return { rename, adopt };
}

/** By the ids of arriving styles those that they have here: of the style with the same name, or new ones. */
function nameStyles(arriving: readonly Style[], present: readonly Style[]) {
  // Type and name together identify a style, regardless of case: a paragraph style "Title" meets
  // "title", but not a character style of that name.
  const nameOf = ({ type, styleId, name = styleId }: Style) => `${type} ${name.toLowerCase()}`;
  const idsByName = new Map(present.map((style) => [nameOf(style), style.styleId]));
  const taken = new Set(idsByName.values());
  const styleIds = new Map<string, string | undefined>();
  const missing = new Set<string>();
  for (const style of arriving) {
    if (styleIds.has(style.styleId)) continue;
    let id = idsByName.get(nameOf(style));
    // A book without a default style gets none, which would change all of its text.
    if (!id && !style.default) {
      id = style.styleId;
      // An id that a style of another name has here gets underscores until it is free: "Quote"
      // becomes "Quote_". `missing` still keeps the old id, by which `adopt` looks.
      while (taken.has(id)) id += "_";
      taken.add(id);
      missing.add(style.styleId);
    }
    styleIds.set(style.styleId, id);
  }
  return { styleIds, missing };
}

/** Files keep the lines above the notes among them, with the lowest ids. */
const LAST_LINE_ID = 9;

/** New numbers, which follow those that are taken. */
function renumber(numbers: readonly number[], taken: readonly number[]): Map<number, number> {
  // With 1 and 4 taken, the numbers 7, 7 and 2 give 7 → 5 and 2 → 6; duplicates share one number.
  // With nothing taken, counting starts at 1.
  const first = Math.max(0, ...taken) + 1;
  return new Map([...new Set(numbers)].map((number, index) => [number, first + index]));
}

const withNamedFont = (mark: Mark): Mark =>
  mark.type === schema.marks.fontFamily ? mark.type.create(withoutTheme(mark.attrs)) : mark;

/** The theme of this book has other fonts. */
const withoutTheme = ({ ascii, hAnsi, eastAsia, cs, ...theme }: FontFamily) =>
  mergeFonts(theme, definedFields({ ascii, hAnsi, eastAsia, cs }));
