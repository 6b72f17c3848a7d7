/*
 * Turns the pacing scores of an analysis into a pace for each paragraph that has a chapter.
 * `listPacing` brings the scores to percent, `normalizePacingData` fills the gaps between
 * chapters, and `computeParagraphPacing` lays the result over the paragraphs of the document.
 */
import type { Node } from "prosemirror-model";
import { remember } from "../../model/remember";
import type { ChapterPlace, ManuscriptAnalysis } from "../../services/records/manuscriptAnalysis";
import { mapChapterDataToParagraphs } from "../overlays/paragraphs/chapterData";
import { extractParagraphsCached } from "../overlays/paragraphs/paragraphExtents";
import type { TextRange } from "../overlays/text/textChange";

/** `pacing` runs from 0 to 100. */
export interface ChapterPacingPoint extends ChapterPlace {
  pacing: number;
}

export interface ParagraphPacing extends TextRange {
  pacing: number;
}

/** The service scores from 0 to 10, the heatmap shows percent. Analyses leave fields out now and then. */
export const listPacing = remember(
  ({ points = [] }: NonNullable<ManuscriptAnalysis["pacingAnalysis"]>): ChapterPacingPoint[] =>
    points.map(({ chapter, pacingScore, title }) => ({
      chapter: chapter ?? 0,
      title,
      pacing: Math.round((pacingScore ?? 5) * 10),
    })),
);

export function computeParagraphPacing(
  doc: Node,
  points: readonly ChapterPacingPoint[],
): ParagraphPacing[] {
  if (points.length === 0) return [];
  const paragraphs = extractParagraphsCached(doc);
  const chapters = mapChapterDataToParagraphs(paragraphs, normalizePacingData(points));
  return paragraphs.flatMap(({ from, to }, index) => {
    // `chapters` runs parallel to `paragraphs`. A paragraph without a chapter gets no entry,
    // rather than a pace of 0.
    const chapter = chapters[index];
    return chapter ? { from, to, pacing: chapter.pacing } : [];
  });
}

/** One point for each chapter: one without a point is paced like the one before it. */
export function normalizePacingData(points: readonly ChapterPacingPoint[]): ChapterPacingPoint[] {
  // Of several points for one chapter the map keeps the last.
  const byChapter = new Map(points.map((point) => [point.chapter, point]));
  const numbers = [...byChapter.keys()];
  const normalized: ChapterPacingPoint[] = [];
  let pacing = 0;
  // Counting from the lowest number to the highest puts the chapters in order, however they were
  // given. The lowest has a point of its own, so the initial pace of 0 reaches no chapter.
  for (let chapter = Math.min(...numbers); chapter <= Math.max(...numbers); chapter++) {
    const point = byChapter.get(chapter) ?? { chapter, pacing };
    pacing = point.pacing;
    normalized.push(point);
  }
  return normalized;
}
