/*
 * Counts words and chapters by walking down a ProseMirror node: a textblock is counted by itself,
 * any other node as the sum of its children. Nodes are never changed in place, and an edited
 * document shares those that the edit left alone, so a remembered count stays true for its node.
 */
import type { Node } from "prosemirror-model";
import { paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { isChapterStyle } from "../../model/isChapterStyle";
import { remember } from "../../model/remember";
import { sum } from "../../model/sum";
import { countParagraphWords } from "../../plugins/overlays/text/countParagraphWords";

interface ManuscriptCounts {
  words: number;
  /** Headings of chapters, by their style. */
  chapters: number;
}

/** Of a text, or of any part that holds paragraphs. */
export const countManuscript = remember(
  (node: Node): ManuscriptCounts =>
    node.isTextblock ? countParagraph(node) : addUp(node.children.map(countManuscript)),
);

/**
 * A chapter heading adds to both figures: its words count like those of any paragraph.
 */
const countParagraph = (paragraph: Node): ManuscriptCounts => ({
  words: countParagraphWords(paragraph),
  chapters: isChapterStyle(paragraphAttrs(paragraph).styleId ?? "") ? 1 : 0,
});

const addUp = (parts: readonly ManuscriptCounts[]): ManuscriptCounts => ({
  words: sum(parts.map(({ words }) => words)),
  chapters: sum(parts.map(({ chapters }) => chapters)),
});
