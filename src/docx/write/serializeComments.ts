/*
 * Writes comments as the XML of a part of their own. Each comment hands its paragraphs down to
 * runs, and these hand down their content; the first paragraph also gets the annotation mark in
 * front. Only bold, italic, text and breaks come through, and anything else is dropped without a
 * word.
 */
import type { Comment } from "../../model/document";
import type { Paragraph, Run, RunContent } from "../../model/paragraph";
import { buildNamespaceDeclarations, COMMENTS_NAMESPACES } from "./namespaces";
import { XML_DECLARATION } from "./serializeDocument";
import { attributes, escapeXml } from "./xmlText";

/** The part that holds the comments; nothing for none. */
export const serializeComments = (comments: readonly Comment[] = []): string =>
  comments.length > 0 ? serializeCommentsPart(comments) : "";

export const serializeCommentsPart = (comments: readonly Comment[]): string => {
  const declarations = buildNamespaceDeclarations(COMMENTS_NAMESPACES);
  const content = parentsFirst(comments).map(serializeComment).join("");
  // Ignorable may name only prefixes that the root declares, so w15, which COMMENTS_NAMESPACES
  // lacks, must stay out of it.
  return `${XML_DECLARATION}\n<w:comments ${declarations} mc:Ignorable="w14 wp14">${content}</w:comments>`;
};

/**
 * Both filters keep the given order: 1 (a reply to 2), 2, 3 becomes 2, 3, 1. Replies are not
 * sorted among themselves.
 */
export const parentsFirst = (comments: readonly Comment[]): readonly Comment[] => [
  ...comments.filter(({ parentId }) => parentId == null),
  ...comments.filter(({ parentId }) => parentId != null),
];

export function serializeComment({ id, author, initials, date, content }: Comment): string {
  const [first, ...others] = content;
  const start = attributes({
    "w:id": id,
    "w:author": author,
    "w:initials": initials,
    "w:date": date,
  });
  // A comment without content still gets a paragraph, to carry the mark. The arrow function below
  // keeps `map` from passing its index as `start`.
  const paragraphs = [
    first ? serializeParagraphWithAnnotationRef(first) : `<w:p>${ANNOTATION_REFERENCE}</w:p>`,
    ...others.map((paragraph) => serializeCommentParagraph(paragraph)),
  ];
  return `<w:comment${start}>${paragraphs.join("")}</w:comment>`;
}

const ANNOTATION_REFERENCE =
  '<w:r><w:rPr><w:rStyle w:val="CommentReference"/></w:rPr><w:annotationRef/></w:r>';

export const serializeParagraphWithAnnotationRef = (paragraph: Paragraph): string =>
  serializeCommentParagraph(paragraph, ANNOTATION_REFERENCE);

/** Threads and the marks of resolved comments find their paragraphs by `paraId`. */
function serializeCommentParagraph({ paraId, textId, content }: Paragraph, start = ""): string {
  const runs = content.map((item) => (item.type === "run" ? serializeCommentRun(item) : ""));
  const ids = attributes({ "w14:paraId": paraId, "w14:textId": textId });
  return `<w:p${ids}>${start}${runs.join("")}</w:p>`;
}

function serializeCommentRun({ formatting, content }: Run): string {
  const flags = (formatting?.bold ? "<w:b/>" : "") + (formatting?.italic ? "<w:i/>" : "");
  // Without flags this stays "", so no empty w:rPr is written.
  const properties = flags && `<w:rPr>${flags}</w:rPr>`;
  return `<w:r>${properties}${content.map(serializeCommentContent).join("")}</w:r>`;
}

function serializeCommentContent(item: RunContent): string {
  if (item.type === "break") return "<w:br/>";
  if (item.type !== "text") return "";
  // XML readers of this format may drop outer spaces unless told to keep them: "a " and "a  b" get
  // the attribute, "a b" does not.
  const isSpaced = item.text !== item.text.trim() || item.text.includes("  ");
  return `<w:t${isSpaced ? ' xml:space="preserve"' : ""}>${escapeXml(item.text)}</w:t>`;
}
