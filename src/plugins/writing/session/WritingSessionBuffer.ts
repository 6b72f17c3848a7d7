import type { Node } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { ReplaceStep } from "prosemirror-transform";
import type { CorrectionEvent, PauseEvent } from "../../../services/records/writingSession";
import { TouchedParagraphs } from "./TouchedParagraphs";

/** Milliseconds for which the moments of typing are kept: more than any speed looks back. */
const TIMESTAMP_RETENTION_MS = 60_000;
/** Insertions between two clearings of the moments. */
const TRIM_PERIOD = 50;
/** Milliseconds in which new words can still correct deleted ones. */
const CORRECTION_WINDOW_MS = 10_000;
/** Characters on each side of a pause that are kept with it. */
const CONTEXT_REACH = 25;

/** The latest deletion, as long as what is typed next may correct it. */
interface PendingCorrection {
  original: string;
  pos: number;
  deletedAt: number;
}

/** What the author does in one session. All times are milliseconds. */
export class WritingSessionBuffer {
  readonly startTime = Date.now();
  readonly sessionId = `wi_${this.startTime}_${Math.random().toString(36).slice(2, 8)}`;
  readonly paragraphs = new TouchedParagraphs();
  /** Infinite until the author writes. */
  lastActivityTime = Number.POSITIVE_INFINITY;
  totalCharsTyped = 0;
  totalCharsDeleted = 0;
  /** One for each insertion, ascending. */
  keystrokeTimestamps: number[] = [];
  pauseEvents: readonly PauseEvent[] = [];
  correctionEvents: readonly CorrectionEvent[] = [];
  peakWpm = 0;
  private pendingCorrection: PendingCorrection | null = null;

  constructor(readonly bookId: string) {}

  /** Runs on every key press. */
  record({ steps, docs, doc, mapping }: Transaction): void {
    this.lastActivityTime = Date.now();
    for (const [index, step] of steps.entries()) {
      const before = docs[index];
      const map = mapping.maps[index];
      if (!before || !map) continue;
      const after = docs[index + 1] ?? doc;
      this.paragraphs.follow(map, after);
      if (this.pendingCorrection) {
        this.pendingCorrection.pos = map.map(this.pendingCorrection.pos, -1);
      }
      if (!(step instanceof ReplaceStep)) continue;
      const isInsertion = step.slice.content.childCount > 0;
      if (step.from === step.to) {
        if (isInsertion) this.recordInsertion(after, step);
      } else if (isInsertion) {
        // A replacement counts as neither, but may have moved the paragraph's end.
        this.paragraphs.find(after, step.from);
      } else {
        this.recordDeletion(before, after, step);
      }
    }
  }

  /** The author has written nothing for `durationMs` and now is at `position`. */
  recordPause(doc: Node, position: number, durationMs: number): void {
    const start = Math.max(0, position - CONTEXT_REACH);
    const end = Math.min(doc.content.size, position + CONTEXT_REACH);
    const textContext = doc.textBetween(start, end, " ").trim();
    const pause = { position, durationMs, textContext: textContext.slice(0, 2 * CONTEXT_REACH) };
    this.pauseEvents = [...this.pauseEvents, pause];
    const paragraph = this.paragraphs.touch(doc, position);
    if (paragraph) paragraph.pauses = [...paragraph.pauses, pause];
  }

  private recordDeletion(before: Node, after: Node, { from, to }: ReplaceStep): void {
    this.totalCharsDeleted += to - from;
    const original = before.textBetween(from, to, " ").trim();
    if (original) {
      this.pendingCorrection = { original, pos: from, deletedAt: this.lastActivityTime };
    }
    const paragraph = this.paragraphs.touch(after, from);
    if (paragraph) paragraph.backspaces += to - from;
  }

  private recordInsertion(after: Node, { from, slice }: ReplaceStep): void {
    const now = this.lastActivityTime;
    const text = slice.content.firstChild?.text;
    const length = text?.length ?? 1;
    this.totalCharsTyped += length;
    this.keystrokeTimestamps.push(now);
    if (this.keystrokeTimestamps.length % TRIM_PERIOD === 0) this.trimTimestamps();
    const paragraph = this.paragraphs.touch(after, from);
    if (paragraph) {
      paragraph.charTyped += length;
      paragraph.typedAt = { first: paragraph.typedAt?.first ?? now, last: now };
    }
    if (text?.includes(" ") || text === "\n") this.recordCorrection(after, from);
  }

  private trimTimestamps(): void {
    const oldest = this.lastActivityTime - TIMESTAMP_RETENTION_MS;
    this.keystrokeTimestamps = this.keystrokeTimestamps.filter((time) => time >= oldest);
  }

  /** A word has ended at `end`: it may stand where another one was deleted. */
  private recordCorrection(doc: Node, end: number): void {
    const pending = this.pendingCorrection;
    if (!pending || this.lastActivityTime - pending.deletedAt >= CORRECTION_WINDOW_MS) return;
    this.pendingCorrection = null;
    const { original, pos } = pending;
    const corrected = pos < end ? doc.textBetween(pos, end, " ").trim() : "";
    if (!corrected || corrected === original) return;
    this.correctionEvents = [...this.correctionEvents, { original, corrected, position: pos }];
    const paragraph = this.paragraphs.find(doc, pos);
    if (paragraph) paragraph.corrections++;
  }
}
