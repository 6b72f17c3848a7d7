import { type CaretPosition, createRuler } from "../geometry/coordinates";
import { getSelectedBox, listSpans } from "../geometry/paintedRuns";
import type { CursorEffectsConfig } from "../pipeline/cursorEffectsConfig";
import type { PageOverlays } from "../pipeline/PagedView";
import { playTypewriterClack } from "./playTypewriterClack";

export type EffectIntensity = "low" | "medium" | "high";

/** What accompanies one change of the text. Placed like the caret. */
export type TypingEffect = { id: number; x: number; y: number } & (
  | { style: Exclude<CursorEffectsConfig["style"], "typewriter">; intensity: EffectIntensity }
  | { style: "typewriter"; width: number; height: number }
);

/** The change that was painted last. */
export interface PaintedEdit {
  editSeq: number;
  insertedRange: PageOverlays["insertedRange"];
  caretPosition: CaretPosition | null;
  pagesContainer: HTMLElement | null;
}

/** Bounds the work for fast typing. */
const SPAWN_THROTTLE_MS = 20;
const SPEED_WINDOW_MS = 2000;
/** Key presses per minute. */
const MEDIUM_SPEED = 150;
const HIGH_SPEED = 350;
/** Pixels. */
const MIN_HIGHLIGHT = 0.5;

/** Gives every change of the text its effect. */
export class EffectSpawner {
  private nextId = 0;
  private lastSpawnAt = Number.NEGATIVE_INFINITY;
  private keystrokeTimes: readonly number[] = [];

  /** Changes up to `seenEdit` have none. */
  constructor(private seenEdit: number) {}

  /** Null when there is nothing new to show. A change that comes too early can have its effect later. */
  spawn(config: CursorEffectsConfig, edit: PaintedEdit): TypingEffect | null {
    const { editSeq, caretPosition } = edit;
    const now = performance.now();
    const isTooEarly = !caretPosition || now - this.lastSpawnAt < SPAWN_THROTTLE_MS;
    if (editSeq === this.seenEdit || isTooEarly) return null;
    this.seenEdit = editSeq;
    this.lastSpawnAt = now;
    this.recordKeystroke(now);

    const id = this.nextId++;
    const { style, speedMode, soundEnabled } = config;
    if (style === "typewriter") {
      if (soundEnabled) playTypewriterClack();
      const box = findInsertedBox(edit);
      return box && { id, style, ...box };
    }
    const { x, y, height } = caretPosition;
    const intensity = getIntensity(this.keystrokeTimes, speedMode);
    return { id, style, x, y: y + height / 2, intensity };
  }

  private recordKeystroke(now: number): void {
    const recent = this.keystrokeTimes.filter((time) => now - time < SPEED_WINDOW_MS);
    this.keystrokeTimes = [...recent, now];
  }
}

/** `keystrokeTimes` are those of the last two seconds. */
function getIntensity(
  keystrokeTimes: readonly number[],
  speedMode: CursorEffectsConfig["speedMode"],
): EffectIntensity {
  if (speedMode === "consistent") return "medium";
  const speed = (keystrokeTimes.length / SPEED_WINDOW_MS) * 60_000;
  if (speed < MEDIUM_SPEED) return "low";
  return speed < HIGH_SPEED ? "medium" : "high";
}

/** The box of what was typed. Null when text was deleted, or so much came that it takes several runs. */
function findInsertedBox({ insertedRange, pagesContainer }: PaintedEdit) {
  if (!insertedRange || !pagesContainer) return null;
  const { from, to } = insertedRange;
  const span = listSpans(pagesContainer).find(({ start, end }) => start <= from && to <= end);
  if (!span) return null;
  const box = createRuler(pagesContainer)(getSelectedBox(span, from, to));
  return Math.min(box.width, box.height) < MIN_HIGHLIGHT ? null : box;
}
