/*
 * Turns a paragraph of the model into WordprocessingML text. Each content item is dispatched by
 * its type to the writer of a run, link, field, content control or tracked change, and runs
 * dispatch their own content in a second switch. Shapes close the circle, since their text body
 * consists of paragraphs again. `original` is handed down the whole way, and its `inOrder` gets
 * the properties of paragraphs, runs and content controls before they are written. Tracked changes
 * take a detour: they are flattened and grouped by link first, so that links end up outside them.
 */
import type { ParagraphFormatting, TrackedChangeInfo } from "../../model/formatting";
import { formattingEquals } from "../../model/formattingEquals";
import { flattenContent, groupBy, nestContent } from "../../model/inlines";
import {
  type BookmarkEnd,
  type BookmarkStart,
  type ComplexField,
  type Hyperlink,
  type InlineSdt,
  isChangeable,
  isLinkChild,
  isTrackedChange,
  type MoveRangeStart,
  type Paragraph,
  type ParagraphContent,
  type Run,
  type RunContent,
  type SimpleField,
  type TrackedChange,
} from "../../model/paragraph";
import { NO_ORIGINAL, type Original } from "./original";
import { serializeDrawingContent } from "./serializeDrawing";
import { serializeEquation } from "./serializeEquation";
import { serializeParagraphFormatting } from "./serializeParagraphFormatting";
import {
  serializeBreakContent,
  serializeFieldChar,
  serializeInstrText,
  serializeNoBreakHyphen,
  serializeNoteReference,
  serializeSoftHyphen,
  serializeSymbolContent,
  serializeTabContent,
  serializeTextContent,
} from "./serializeRunContent";
import { serializeSdtProperties } from "./serializeSdtProperties";
import { serializeSectionProperties } from "./serializeSectionProperties";
import { serializeShape } from "./serializeShape";
import { serializeRunProperties, serializeTextFormatting } from "./serializeTextFormatting";
import { CHANGE_TAGS, serializeTrackedChangeAttributes } from "./trackedChangeText";
import { attributes, element, escapeXml } from "./xmlText";

// Paragraphs and runs stand in one file because a text box in a run holds paragraphs again.

export function serializeParagraph(paragraph: Paragraph, original = NO_ORIGINAL): string {
  const content = paragraph.content.map((item) => serializeParagraphContent(item, original));
  const properties = original.inOrder("w:pPr", serializePropertiesOf(paragraph));
  return `${startOfParagraph(paragraph)}>${properties}${content.join("")}</w:p>`;
}

/**
 * The tag is left open on purpose: a caller has to add the `>`, as `serializeParagraph` does. Ids
 * that are undefined write no attribute.
 */
export const startOfParagraph = ({ paraId, textId }: Paragraph) =>
  `<w:p${attributes({ "w14:paraId": paraId, "w14:textId": textId })}`;

/** The `w:pPr` of a paragraph; of one as it was read, with the present one beside it. */
export const serializePropertiesOf = (owner: Paragraph, present = owner): string =>
  serializeParagraphFormatting(
    besideNewList(owner.formatting, present.formatting),
    owner.propertyChanges,
    serializeSectionProperties(owner.sectionProperties),
    owner.markChanges,
  );

/**
 * The formatting before a change. In the file its indents may stand with the list: those that the
 * paragraph keeps without that list are left out here, so that they count as new.
 */
function besideNewList(before: ParagraphFormatting = {}, after: ParagraphFormatting = {}) {
  // With the same list before and after, the indents need no special care, and the formatting is
  // returned as it is, not copied.
  if (formattingEquals(before.numPr, after.numPr)) return before;
  // A copy, because the fields are deleted below and the model must keep its own.
  const formatting = { ...before };
  // Say a paragraph had a list and a left indent of 720, and now has the 720 without the list:
  // `indentLeft` is dropped from the earlier formatting. Had the indent changed to 360, the values
  // would differ and the earlier 720 would stay.
  for (const field of ["indentLeft", "indentFirstLine", "hangingIndent"] as const) {
    if (before[field] === after[field]) delete formatting[field];
  }
  return formatting;
}

/**
 * Takes run content as well as paragraph content. What no case names falls through to
 * `serializeRunContent`, which returns it without a `w:r` around it, or an empty string for a type
 * it does not know either.
 */
export function serializeParagraphContent(
  item: ParagraphContent | RunContent,
  original = NO_ORIGINAL,
): string {
  switch (item.type) {
    case "run":
      return serializeRun(item, original);
    case "hyperlink":
      return serializeHyperlink(item, original);
    case "bookmarkStart":
      return serializeBookmarkStart(item);
    case "bookmarkEnd":
      return serializeBookmarkEnd(item);
    case "simpleField":
      return serializeSimpleField(item, original);
    case "complexField":
      return serializeComplexField(item, original);
    case "inlineSdt":
      return serializeInlineSdt(item, original);
    // One item gives two things: the end mark, and straight after it the run that refers to the
    // comment by the same id.
    case "commentRangeEnd":
      return element("w:commentRangeEnd", { "w:id": item.id }) + serializeCommentReference(item.id);
    case "insertion":
    case "deletion":
    case "moveFrom":
    case "moveTo":
      return serializeChangeInParagraph(item, original);
    // Unlike the other range marks, the start of a move carries a name, so it can't share the
    // plain case below that writes an id alone.
    case "moveFromRangeStart":
    case "moveToRangeStart":
      return serializeMoveRangeStart(item.type, item);
    // The types of these marks are also their element names, so a type added to this case has to
    // match its tag exactly.
    case "moveFromRangeEnd":
    case "moveToRangeEnd":
    case "commentRangeStart":
      return element(`w:${item.type}`, { "w:id": item.id });
    case "mathEquation":
      return serializeEquation(item);
    // Written verbatim, without escaping or checking, so it has to be well formed and use prefixes
    // that the part declares.
    case "rawXml":
      return item.xml;
    default:
      return serializeRunContent(item, original);
  }
}

const serializeCommentReference = (id: number) =>
  `<w:r><w:rPr><w:rStyle w:val="CommentReference"/></w:rPr>${element("w:commentReference", { "w:id": id })}</w:r>`;

export const serializeHyperlink = (link: Hyperlink, original = NO_ORIGINAL): string =>
  linkAround(link, serializeLinkChildren(link.children, original));

/**
 * Joining the two tags with the content as separator gives start, content, end: `["<x>",
 * "</x>"].join("a")` is `<x>a</x>`. It works only as long as there are exactly two tags.
 */
const linkAround = (link: Hyperlink, content: string) => linkTags(link).join(content);

type Tags = readonly [start: string, end: string];

/**
 * `w:history` is written only for an explicit false; true and undefined both leave it out. The
 * tags come apart from the content so that a link can also be put around a tracked change.
 */
export const linkTags = (link: Hyperlink): Tags => [
  `<w:hyperlink${attributes({
    "r:id": link.rId,
    "w:anchor": link.anchor,
    "w:tooltip": link.tooltip,
    "w:tgtFrame": link.target,
    "w:history": link.history === false ? "0" : undefined,
    "w:docLocation": link.docLocation,
  })}>`,
  "</w:hyperlink>",
];

/**
 * A child that may not stand in a link is dropped without notice, together with whatever it
 * contains.
 */
const serializeLinkChildren = (children: readonly ParagraphContent[], original: Original) =>
  children
    .map((child) => (isLinkChild(child) ? serializeParagraphContent(child, original) : ""))
    .join("");

export const serializeBookmarkStart = ({ id, name, colFirst, colLast }: BookmarkStart): string => {
  const columns = attributes({ "w:colFirst": colFirst, "w:colLast": colLast });
  return `<w:bookmarkStart w:id="${id}" w:name="${escapeXml(name)}"${columns}/>`;
};

export const serializeBookmarkEnd = ({ id }: BookmarkEnd): string =>
  element("w:bookmarkEnd", { "w:id": id });

export const serializeMoveRangeStart = (
  tag: MoveRangeStart["type"],
  { id, name }: Pick<MoveRangeStart, "id" | "name">,
): string => `<w:${tag} w:id="${id}" w:name="${escapeXml(name)}"/>`;

/**
 * Written in the long form with field characters, just as a complex field is. The empty code list
 * makes `serializeField` build the instruction run from `instruction`.
 */
export function serializeSimpleField(field: SimpleField, original = NO_ORIGINAL): string {
  return serializeField(field, [], field.content, original);
}

export function serializeComplexField(field: ComplexField, original = NO_ORIGINAL): string {
  return serializeField(field, field.fieldCode, field.fieldResult, original);
}

/**
 * Writes begin, instruction, separator, result and end in that order, which a reader needs to tell
 * the instruction from the shown result. Code runs win over the `instruction` text when there are
 * any, so a changed `instruction` has no effect on a field that still has code runs.
 */
function serializeField(
  { instruction, fldLock, dirty }: SimpleField | ComplexField,
  code: readonly Run[],
  result: readonly Run[],
  original: Original,
): string {
  // The runs made here have no formatting in the model, so they borrow that of the first result
  // run. A field with a bold "1" as result gets bold marks too.
  const properties = serializeTextFormatting(result[0]?.formatting);
  const run = (content: string) => `<w:r>${properties}${content}</w:r>`;
  // The type is checked at run time as well, and an item that is no run is left out.
  const runs = (list: readonly Run[]) =>
    list.map((item) => (item.type === "run" ? serializeRun(item, original) : "")).join("");
  return [
    run(serializeFieldChar({ charType: "begin", fldLock, dirty })),
    code.length > 0 ? runs(code) : run(serializeInstrText({ text: instruction })),
    run(serializeFieldChar({ charType: "separate" })),
    runs(result),
    run(serializeFieldChar({ charType: "end" })),
  ].join("");
}

/**
 * The content passes the same filter as that of a tracked change, so items that are not changeable
 * are dropped from the control.
 */
export function serializeInlineSdt(sdt: InlineSdt, original = NO_ORIGINAL): string {
  const properties = original.inOrder("w:sdtPr", serializeSdtProperties(sdt.properties));
  const content = serializeChangeable(sdt.content, original);
  return `<w:sdt>${properties}<w:sdtContent>${content}</w:sdtContent></w:sdt>`;
}

type ChangeTag = (typeof CHANGE_TAGS)[TrackedChange["type"]];

export function serializeTrackedChange(
  tag: ChangeTag,
  { info, content }: Omit<TrackedChange, "type">,
  original = NO_ORIGINAL,
): string {
  // Text that was deleted or moved away needs element names of its own. The names are swapped in
  // the finished string, so text deep inside nested content is reached as well.
  const isDeleted = tag === "del" || tag === "moveFrom";
  const text = serializeChangeable(content, original);
  return tagsOfChange(tag, info).join(isDeleted ? toDeletedText(text) : text);
}

const serializeChangeable = (items: readonly ParagraphContent[], original: Original): string =>
  items
    .filter(isChangeable)
    .map((item) => serializeParagraphContent(item, original))
    .join("");

export const changeTags = ({ type, info }: TrackedChange): Tags =>
  tagsOfChange(CHANGE_TAGS[type], info);

const tagsOfChange = (tag: ChangeTag, info: TrackedChangeInfo): Tags => [
  `<w:${tag} ${serializeTrackedChangeAttributes(info)}>`,
  `</w:${tag}>`,
];

/**
 * The lookahead demands a space, `/` or `>` after the name, so `<w:t xml:space="preserve">`
 * becomes `<w:delText xml:space="preserve">`, while `<w:tab/>` stays. Written text can't match by
 * accident, since its `<` is escaped. A second pass finds nothing more to change, so a deletion
 * within a moved passage comes out right.
 */
export const toDeletedText = (xml: string) =>
  xml
    .replace(/(<\/?w:)t(?=[\s/>])/g, "$1delText")
    .replace(/(<\/?w:)instrText(?=[\s/>])/g, "$1delInstrText");

/** What stood in a deletion, as it stands anywhere else. */
export const toPlainText = (xml: string): string =>
  xml
    .replace(/(<\/?w:)delText(?=[\s/>])/g, "$1t")
    .replace(/(<\/?w:)delInstrText(?=[\s/>])/g, "$1instrText");

/** The format allows no link inside a change, so the link goes around it. */
function serializeChangeInParagraph(change: TrackedChange, original: Original): string {
  // A nested change goes straight to `serializeTrackedChange`. By way of
  // `serializeParagraphContent` it would come back to this function with the same change and never
  // end.
  const serialize = (item: ParagraphContent) =>
    isTrackedChange(item)
      ? serializeTrackedChange(CHANGE_TAGS[item.type], item, original)
      : serializeParagraphContent(item, original);
  // Each group is written on its own, so one deletion of a run and a link gives two `w:del`
  // elements with the same attributes, the second inside the link.
  return groupBy(flattenContent([change]), ({ link }) => link)
    .map(([link, inlines]) => {
      // Nor does it allow the marks of a bookmark there.
      const inside = inlines.map(({ link: _, ...inline }) =>
        inline.run ? inline : { item: inline.item },
      );
      // The link was taken off each inline above, so nesting rebuilds the changes but no link. It
      // is then put once around the whole group.
      const content = nestContent(inside).map(serialize).join("");
      return link ? linkAround(link, content) : content;
    })
    .join("");
}

/**
 * The properties have to be the first child of `w:r`. They also hold the record of a formatting
 * change, so a run without present formatting can still have some.
 */
export function serializeRun(run: Run, original = NO_ORIGINAL): string {
  const properties = original.inOrder("w:rPr", serializeRunProperties(run));
  const content = run.content.map((item) => serializeRunContent(item, original));
  return `<w:r>${properties}${content.join("")}</w:r>`;
}

/**
 * Returns bare content for the caller to put into a `w:r`. A type without a case gives an empty
 * string, so it disappears from the file and raises no error.
 */
export function serializeRunContent(item: RunContent, original = NO_ORIGINAL): string {
  switch (item.type) {
    case "text":
      return serializeTextContent(item);
    case "tab":
      return serializeTabContent();
    case "break":
      return serializeBreakContent(item);
    case "symbol":
      return serializeSymbolContent(item);
    case "footnoteRef":
    case "endnoteRef":
      return serializeNoteReference(item);
    case "fieldChar":
      return serializeFieldChar(item);
    case "instrText":
      return serializeInstrText(item);
    case "softHyphen":
      return serializeSoftHyphen();
    case "noBreakHyphen":
      return serializeNoBreakHyphen();
    case "drawing":
      return serializeDrawingContent(item);
    case "shape":
      return serializeShapeContent(item, original);
    case "rawXml":
      return item.xml;
    default:
      return "";
  }
}

/**
 * A shape without a text body is written with an empty string as its text.
 */
export const serializeShapeContent = (
  { shape }: Extract<RunContent, { type: "shape" }>,
  original = NO_ORIGINAL,
): string => serializeShape(shape, serializeShapeTextBody(shape.textBody?.content ?? [], original));

/**
 * This leads back to `serializeParagraph`, so text boxes may nest to any depth, and `original`
 * goes along for their paragraphs too.
 */
export const serializeShapeTextBody = (
  paragraphs: readonly Paragraph[],
  original = NO_ORIGINAL,
): string => paragraphs.map((paragraph) => serializeParagraph(paragraph, original)).join("");
