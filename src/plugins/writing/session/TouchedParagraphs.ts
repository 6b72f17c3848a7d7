import type { Node } from "prosemirror-model";
import type { StepMap } from "prosemirror-transform";
import type { PauseEvent } from "../../../services/records/writingSession";
import type { TextRange } from "../../overlays/text/textChange";

/** How the author writes in one block of the document. A table counts as one. */
export interface ParagraphTyping extends TextRange {
  charTyped: number;
  backspaces: number;
  corrections: number;
  pauses: readonly PauseEvent[];
  /** Of the first and the last insertion, in milliseconds. */
  typedAt: { first: number; last: number } | null;
}

/** The paragraphs in which something was written, at the places where they stand now. */
export class TouchedParagraphs {
  /** In the order in which they were first touched. */
  private list: ParagraphTyping[] = [];

  getAll = (): readonly ParagraphTyping[] => this.list;

  /** The one around `pos`; undefined when nothing was written there yet. */
  find(doc: Node, pos: number): ParagraphTyping | undefined {
    const extent = getParagraphBoundsAt(doc, pos);
    return extent ? this.findAt(extent) : undefined;
  }

  /** Undefined when `pos` is in no paragraph. */
  touch(doc: Node, pos: number): ParagraphTyping | undefined {
    const extent = getParagraphBoundsAt(doc, pos);
    return extent ? (this.findAt(extent) ?? this.add(extent)) : undefined;
  }

  /** `doc` is the document after the change. Runs on every key press: looks at nothing before it. */
  follow(map: StepMap, doc: Node): void {
    let start = Number.MAX_SAFE_INTEGER;
    map.forEach((oldStart) => {
      start = Math.min(start, oldStart);
    });
    let isAnyNew = false;
    for (const paragraph of this.list) {
      if (paragraph.to <= start) continue;
      const { pos, deleted } = map.mapResult(paragraph.from, 1);
      // It is gone, or only looks different: that replaces its beginning, too.
      isAnyNew ||= deleted;
      paragraph.from = deleted ? map.map(paragraph.from, -1) : pos;
      paragraph.to = map.map(paragraph.to, -1);
    }
    if (isAnyNew) this.list = this.list.filter((paragraph) => isThere(paragraph, doc));
  }

  /** The paragraph may have been split, and end earlier than `follow` could know. */
  private findAt(extent: TextRange): ParagraphTyping | undefined {
    const paragraph = this.list.findLast(({ from }) => from === extent.from);
    return paragraph && Object.assign(paragraph, extent);
  }

  private add(extent: TextRange): ParagraphTyping {
    const counts = { charTyped: 0, backspaces: 0, corrections: 0, pauses: [], typedAt: null };
    const paragraph = { ...extent, ...counts };
    this.list.push(paragraph);
    return paragraph;
  }
}

/** What was joined to the paragraph before it begins within that one. */
const isThere = ({ from, to }: TextRange, doc: Node) => from < to && doc.resolve(from).depth === 0;

/** The extent of the top-level block that holds `pos`; null between two of them and outside. */
export function getParagraphBoundsAt(doc: Node, pos: number): TextRange | null {
  if (pos < 0 || pos > doc.content.size) return null;
  const $pos = doc.resolve(pos);
  return $pos.depth > 0 ? { from: $pos.before(1), to: $pos.after(1) } : null;
}
