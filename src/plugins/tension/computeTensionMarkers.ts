import type { Node } from "prosemirror-model";
import type { ChapterPlace } from "../../services/records/manuscriptAnalysis";
import { mapChapterDataToParagraphs } from "../overlays/paragraphs/chapterData";
import { extractParagraphsCached } from "../overlays/paragraphs/paragraphExtents";
import type { TextRange } from "../overlays/text/textChange";

/** `tension` runs from 0 to 100. */
export interface ChapterTensionPoint extends ChapterPlace {
  tension: number;
}

/** One of the paragraphs at which the tension of its chapter is shown. */
export interface TensionMarker extends TextRange, ChapterTensionPoint {
  /** Counts from 0. */
  paragraphIndex: number;
}

const PARAGRAPHS_PER_MARKER = 10;

export function computeTensionMarkers(
  doc: Node,
  points: readonly ChapterTensionPoint[],
): TensionMarker[] {
  const paragraphs = extractParagraphsCached(doc);
  const chapters = mapChapterDataToParagraphs(paragraphs, normalizeTensionData(points));
  return chapters.flatMap((chapter, paragraphIndex) => {
    const paragraph = paragraphs[paragraphIndex];
    if (!paragraph || !chapter || paragraphIndex % PARAGRAPHS_PER_MARKER !== 0) return [];
    const { from, to } = paragraph;
    return { ...chapter, from, to, paragraphIndex };
  });
}

/** Chapters count from 1 in the order of the list, whatever numbers the analysis gives them. */
export const normalizeTensionData = (
  points: readonly ChapterTensionPoint[],
): ChapterTensionPoint[] => points.map((point, index) => ({ ...point, chapter: index + 1 }));
