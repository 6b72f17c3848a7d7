import { formattingEquals } from "../../model/formattingEquals";
import type {
  PagewrightConfig,
  PagewrightExtractedDocument,
  PagewrightLayoutRequest,
  PagewrightParagraphEdit,
  PagewrightParagraphFormat,
} from "./pagewrightRecords";

/** "resyncNeeded": more has changed than one edit can say, so the whole manuscript will be sent later. */
export type PagewrightShadowRequest =
  | { kind: "fullSync" | "edit" | "noChange"; request: PagewrightLayoutRequest }
  | { kind: "resyncNeeded" };

/** Only the count of the pages is asked for, never their lines. */
const NO_LINES = { firstPage: 0, pageCount: 0 };

export const createFullRequest = (
  document: PagewrightExtractedDocument,
  config: PagewrightConfig,
): PagewrightLayoutRequest => ({ ...NO_LINES, config, ...document });

interface ShadowChange {
  /** What the engine holds, or null when that is not known. */
  baseline: PagewrightExtractedDocument | null;
  current: PagewrightExtractedDocument;
  config: PagewrightConfig;
  forceFullSync?: boolean;
}

/** The smallest request that brings the engine's copy of the manuscript up to date. */
export function createShadowSidecarRequest({
  baseline,
  current,
  config,
  forceFullSync = false,
}: ShadowChange): PagewrightShadowRequest {
  const fullSync = { kind: "fullSync", request: createFullRequest(current, config) } as const;
  if (forceFullSync || !baseline) return fullSync;
  if (!formattingEquals(baseline.pageBreakBefore, current.pageBreakBefore)) return fullSync;

  const before = baseline.paragraphs;
  const first = findFirstChangedParagraph(before, current.paragraphs);
  if (first === before.length && first === current.paragraphs.length) {
    return paragraphFormatsEqual(baseline.paragraphFormats, current.paragraphFormats)
      ? { kind: "noChange", request: NO_LINES }
      : fullSync;
  }
  const edit = findEdit(before, current, first);
  if (!edit) return { kind: "resyncNeeded" };
  const hasOtherFormats =
    edit.type === "replaceParagraph"
      ? !paragraphFormatsEqualExcept(baseline.paragraphFormats, current.paragraphFormats, first)
      : !paragraphFormatsMatchInsertion(baseline.paragraphFormats, current.paragraphFormats, first);
  return hasOtherFormats ? fullSync : { kind: "edit", request: { ...NO_LINES, edit } };
}

/** The length of the shorter list when one goes on where the other one ends. */
function findFirstChangedParagraph(before: readonly string[], now: readonly string[]): number {
  const shorter = Math.min(before.length, now.length);
  let index = 0;
  while (index < shorter && before[index] === now[index]) index++;
  return index;
}

/** The one edit that leads from the texts before to those of now; null when there is none. */
function findEdit(
  before: readonly string[],
  { paragraphs, paragraphFormats }: PagewrightExtractedDocument,
  first: number,
): PagewrightParagraphEdit | null {
  const text = paragraphs[first];
  const paragraphFormat = paragraphFormats[first];
  if (text === undefined || !paragraphFormat) return null;
  const added = paragraphs.length - before.length;
  const isRestSame = (from: number) =>
    before.slice(from).every((one, index) => one === paragraphs[from + added + index]);
  if (added === 0 && isRestSame(first + 1)) {
    return { type: "replaceParagraph", paragraphIndex: first, text, paragraphFormat };
  }
  if (added !== 1 || !isRestSame(first)) return null;
  return first === before.length
    ? { type: "appendParagraph", text, paragraphFormat }
    : { type: "insertParagraph", paragraphIndex: first, text, paragraphFormat };
}

type Formats = readonly PagewrightParagraphFormat[];

const paragraphFormatsEqual = (before: Formats, now: Formats) =>
  before.length === now.length &&
  before.every((format, index) => formattingEquals(format, now[index]));

const paragraphFormatsEqualExcept = (before: Formats, now: Formats, edited: number) =>
  paragraphFormatsEqual(before.toSpliced(edited, 1), now.toSpliced(edited, 1));

const paragraphFormatsMatchInsertion = (before: Formats, now: Formats, inserted: number) =>
  paragraphFormatsEqual(before, now.toSpliced(inserted, 1));
