import { definedFields } from "../definedFields";
import {
  type ComplexField,
  isRun,
  type ParagraphContent,
  type Run,
  type RunContent,
} from "../paragraph";
import { parseFieldType } from "./fieldType";
import { isRangeEnd, isRangeStart } from "./rangeMarkers";
import type { ReadingTrace } from "./readingContext";

type FieldChar = Extract<RunContent, { type: "fieldChar" }>;

/**
 * Puts one record in the place of the runs that make up a field. A field that does not end in the
 * same list, such as a table of contents, one with another field in it and one with more than runs
 * in it stay as they are.
 */
export function assembleFields(
  items: readonly ParagraphContent[],
  trace?: ReadingTrace,
): readonly ParagraphContent[] {
  if (!items.some((item) => item.type === "run" && item.content.some(isFieldChar))) return items;

  const assembled: ParagraphContent[] = [];
  let begin: number | null = null;
  for (const item of items.flatMap((item) => splitAtFieldChars(item, trace))) {
    assembled.push(item);
    const charType = fieldCharOf(item)?.charType;
    if (charType === "begin") begin = assembled.length - 1;
    if (charType !== "end" || begin === null) continue;
    for (const item of assembleField(assembled.splice(begin), trace)) assembled.push(item);
    begin = null;
  }
  return assembled;
}

/** Markers inside the field go around it. */
function assembleField(
  span: readonly ParagraphContent[],
  trace: ReadingTrace | undefined,
): readonly ParagraphContent[] {
  const runs = span.filter(isRun);
  const starts = span.filter(isRangeStart);
  const ends = span.filter(isRangeEnd);
  if (runs.length + starts.length + ends.length < span.length) return span;

  const instruction = runs
    .flatMap((run) => run.content)
    .map((content) => (content.type === "instrText" ? content.text : ""))
    .join("")
    .trim();
  const separate = runs.findIndex((run) => fieldCharOf(run)?.charType === "separate");
  const codeEnd = separate < 0 ? runs.length : separate;
  const [begin] = runs.map(fieldCharOf);
  const field = definedFields<ComplexField>({
    type: "complexField",
    instruction,
    fieldType: parseFieldType(instruction),
    fieldCode: runs.slice(0, codeEnd).filter((run) => !fieldCharOf(run)),
    fieldResult: runs.slice(codeEnd).filter((run) => !fieldCharOf(run)),
    fldLock: begin?.fldLock,
    dirty: begin?.dirty,
  });
  trace?.join(field, span);
  return [...starts, field, ...ends];
}

/** A run that holds a field character besides other things, as runs that hold either. */
function splitAtFieldChars(
  item: ParagraphContent,
  trace: ReadingTrace | undefined,
): ParagraphContent | readonly Run[] {
  if (item.type !== "run" || item.content.length < 2 || !item.content.some(isFieldChar)) {
    return item;
  }
  const pieces: RunContent[][] = [];
  let previous: RunContent | undefined;
  for (const content of item.content) {
    if (previous && !isFieldChar(previous) && !isFieldChar(content)) pieces.at(-1)?.push(content);
    else pieces.push([content]);
    previous = content;
  }
  return pieces.map((content) => {
    const run: Run = { ...item, content };
    trace?.join(run, [item]);
    return run;
  });
}

const isFieldChar = (content: RunContent): content is FieldChar => content.type === "fieldChar";

const fieldCharOf = (item: ParagraphContent): FieldChar | undefined =>
  item.type === "run" ? item.content.find(isFieldChar) : undefined;
