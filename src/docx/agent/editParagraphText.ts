import { definedFields } from "../../model/definedFields";
import type { TextFormatting } from "../../model/formatting";
import { cutText, joinTexts, type Text } from "../../model/keptText";
import {
  isRun,
  type Paragraph,
  type ParagraphContent,
  type Run,
  type RunContent,
} from "../../model/paragraph";
import { updateRecord } from "../../model/updateRecord";

/**
 * Edits of the text that stands in a paragraph's own runs. They return new content and leave the
 * paragraph as it is. Offsets count the characters of that text; a range goes up to, not including,
 * its end. Links, fields and marks stay, and so do tabs, pictures and notes beside the range.
 */
type Content = Pick<Paragraph, "content">;

export const createTextRun = (text: string, formatting?: TextFormatting): Run =>
  definedFields<Run>({ type: "run", formatting, content: [{ type: "text", text }] });

/** The text of a paragraph's runs and links. */
export const getParagraphText = ({ content }: Content): string =>
  content
    .flatMap((item) => (item.type === "hyperlink" ? item.children.filter(isRun) : item))
    .map((item) => (isRun(item) ? getRunText(item) : ""))
    .join("");

/** The text of a run without tabs, breaks and whatever else is not written as text. */
export const getRunText = ({ content }: Run): string =>
  content.map((item) => (item.type === "text" ? item.text : "")).join("");

/** Text without formatting of its own looks like the text that it is written behind. */
export function insertTextAtOffset(
  paragraph: Content,
  offset: number,
  text: string,
  formatting?: TextFormatting,
): ParagraphContent[] {
  const neighbour = findTextRun(paragraph, offset);
  return insertAtOffset(paragraph, offset, createRunBeside(neighbour, text, formatting));
}

/** Puts an item between the characters before and behind `offset`, or at the end of a shorter text. */
export function insertAtOffset(
  paragraph: Content,
  offset: number,
  item: ParagraphContent,
): ParagraphContent[] {
  const [before, behind] = divideContent(paragraph, offset, "behindText");
  return [...before, item, ...behind];
}

export function deleteTextInParagraph(
  paragraph: Content,
  startOffset: number,
  endOffset: number,
): ParagraphContent[] {
  return editRuns(paragraph, startOffset, endOffset, (run, start, end) => {
    const [before, inside, behind] = divideRun(run, start, end);
    return pieceOf(run, joinContents([...before, ...inside.filter(isFieldPart)], behind));
  });
}

/** Fields stay. One that reaches over several paragraphs, as a table of contents does, lies open. */
const isFieldPart = ({ type }: RunContent) => type === "fieldChar" || type === "instrText";

/** The new text looks like the text that is left around it, or else like the text that was there. */
export function replaceTextInParagraph(
  paragraph: Content,
  startOffset: number,
  endOffset: number,
  text: string,
  formatting?: TextFormatting,
): ParagraphContent[] {
  const rest = { content: deleteTextInParagraph(paragraph, startOffset, endOffset) };
  const neighbour = findTextRun(rest, startOffset) ?? findTextRun(paragraph, startOffset);
  const run = createRunBeside(neighbour, text, formatting);
  return putInPlaceOfText(paragraph, startOffset, endOffset, run);
}

/** The item stands where the first character of the range stood. */
export function putInPlaceOfText(
  paragraph: Content,
  startOffset: number,
  endOffset: number,
  item: ParagraphContent,
): ParagraphContent[] {
  if (startOffset >= endOffset) return insertAtOffset(paragraph, startOffset, item);
  const [before, behind] = divideContent(paragraph, startOffset, "beforeCharacter");
  const rest = deleteTextInParagraph({ content: behind }, 0, endOffset - startOffset);
  return [...before, item, ...rest];
}

export function applyFormattingInParagraph(
  paragraph: Content,
  startOffset: number,
  endOffset: number,
  formatting: TextFormatting,
): ParagraphContent[] {
  return editRuns(paragraph, startOffset, endOffset, (run, start, end) => {
    const formatted = updateRecord(run, {
      formatting: updateRecord(run.formatting ?? {}, formatting),
    });
    if (start <= 0 && end >= getRunText(run).length) return [formatted];
    const [before, inside, behind] = divideRun(run, start, end);
    return [pieceOf(run, before), pieceOf(formatted, inside), pieceOf(run, behind)].flat();
  });
}

/** The content of the two paragraphs into which a break divides this one. */
export const splitContent = (
  paragraph: Content,
  offset: number,
): readonly [ParagraphContent[], ParagraphContent[]] =>
  offset > 0 ? divideContent(paragraph, offset, "beforeCharacter") : [[], [...paragraph.content]];

/**
 * Divides content at a text offset. A link or a note between the characters on both sides of it may
 * go either way: the cut comes right behind the text before `offset`, or right before the character
 * that stands there.
 */
function divideContent(
  paragraph: Content,
  offset: number,
  place: "behindText" | "beforeCharacter",
): readonly [ParagraphContent[], ParagraphContent[]] {
  const items = placeItems(paragraph);
  const index = items.findIndex(
    ({ item, start, end }) =>
      isRun(item) && start <= offset && (place === "behindText" ? offset <= end : offset < end),
  );
  const found = items[index];
  if (!found || !isRun(found.item)) return [[...paragraph.content], []];

  const at = offset - found.start;
  const [before, , behind] = divideRun(found.item, at, at);
  // A run may hold nothing that is known here, so one that is not cut must stay whole.
  const pieces = behind.length > 0 ? pieceOf(found.item, before) : [found.item];
  return [
    [...paragraph.content.slice(0, index), ...pieces],
    [...pieceOf(found.item, behind), ...paragraph.content.slice(index + 1)],
  ];
}

/** Passes the runs that reach into a range through `edit`, with the range as offsets in the run. */
const editRuns = (
  paragraph: Content,
  startOffset: number,
  endOffset: number,
  edit: (run: Run, start: number, end: number) => readonly Run[],
): ParagraphContent[] =>
  placeItems(paragraph).flatMap(({ item, start, end }) =>
    isRun(item) && startOffset < endOffset && end > startOffset && start < endOffset
      ? edit(item, startOffset - start, endOffset - start)
      : item,
  );

/** The first run with text that holds or touches the offset. */
const findTextRun = (paragraph: Content, offset: number): Run | undefined =>
  placeItems(paragraph)
    .filter(({ start, end }) => start <= offset && offset <= end)
    .map(({ item }) => item)
    .filter(isRun)
    .find(({ content }) => content.some(({ type }) => type === "text"));

/** The items of a paragraph with the range of its text that each of them holds. */
function placeItems({ content }: Content) {
  let end = 0;
  return content.map((item) => {
    const start = end;
    if (isRun(item)) end += getRunText(item).length;
    return { item, start, end };
  });
}

/**
 * What a run holds before, in and behind a range of its text. A tab or picture at one end of the range
 * is outside it.
 */
function divideRun(
  { content }: Run,
  start: number,
  end: number,
): readonly [RunContent[], RunContent[], RunContent[]] {
  const before: RunContent[] = [];
  const inside: RunContent[] = [];
  const behind: RunContent[] = [];
  let offset = 0;
  for (const item of content) {
    if (item.type !== "text" || !item.text) {
      if (offset <= start) before.push(item);
      else if (offset < end) inside.push(item);
      else behind.push(item);
      continue;
    }
    const [from, to] = [Math.max(start - offset, 0), Math.max(end - offset, 0)];
    before.push(...pieceOfText(item, 0, from));
    inside.push(...pieceOfText(item, from, to));
    behind.push(...pieceOfText(item, to));
    offset += item.text.length;
  }
  return [before, inside, behind];
}

const pieceOfText = (item: Text, start: number, end?: number): Text[] => {
  const piece = cutText(item, start, end);
  return piece.text ? [piece] : [];
};

/** Both lists as one, in which two texts that meet become one. */
function joinContents(before: readonly RunContent[], behind: readonly RunContent[]): RunContent[] {
  const [last, first] = [before.at(-1), behind[0]];
  return last?.type === "text" && first?.type === "text"
    ? [...before.slice(0, -1), joinTexts(last, first), ...behind.slice(1)]
    : [...before, ...behind];
}

const pieceOf = (run: Run, content: readonly RunContent[]): Run[] =>
  content.length > 0 ? [updateRecord(run, { content })] : [];

/** Text that takes over from the run beside it whatever `formatting` does not say. */
function createRunBeside(
  neighbour: Run | undefined,
  text: string,
  formatting = neighbour?.formatting,
): Run {
  const run = createTextRun(text, formatting);
  return neighbour ? updateRecord(neighbour, { ...run, propertyChanges: undefined }) : run;
}
