import { TWIPS_PER_INCH, twipsToPixels } from "../../../model/units";

export type RulerUnit = "inch" | "cm";

export const TWIPS_PER_CM = 567;

/** US Letter, for a section that names no size. */
export const DEFAULT_PAGE_WIDTH_TWIPS = 12240;
export const DEFAULT_PAGE_HEIGHT_TWIPS = 15840;
export const DEFAULT_MARGIN_TWIPS = 1440;

/** Half an inch: the least text that the margins and indents leave. */
export const MIN_TEXT_TWIPS = 720;

interface Tick {
  /** Pixels along the ruler. */
  position: number;
  /** Pixels. */
  length: number;
  label?: string;
}

interface Scale {
  stepTwips: number;
  stepsPerUnit: number;
  /** The lengths of the ticks between two units; the first that fits holds. */
  lengths: readonly { every: number; length: number }[];
}

const SCALES: Record<RulerUnit, Scale> = {
  inch: {
    stepTwips: TWIPS_PER_INCH / 8,
    stepsPerUnit: 8,
    lengths: [
      { every: 8, length: 10 },
      { every: 4, length: 6 },
      { every: 2, length: 4 },
      { every: 1, length: 2 },
    ],
  },
  cm: {
    stepTwips: TWIPS_PER_CM / 10,
    stepsPerUnit: 10,
    lengths: [
      { every: 10, length: 10 },
      { every: 5, length: 6 },
      { every: 1, length: 3 },
    ],
  },
};

/** Those of one page, across or down. */
export function generateTicks(pageTwips: number, zoom: number, unit: RulerUnit): Tick[] {
  const { stepTwips, stepsPerUnit, lengths } = SCALES[unit];
  const ticks: Tick[] = [];
  for (let i = 0; i * stepTwips <= pageTwips; i++) {
    const length = lengths.find(({ every }) => i % every === 0)?.length ?? 0;
    const label = i > 0 && i % stepsPerUnit === 0 ? { label: String(i / stepsPerUnit) } : null;
    ticks.push({ position: twipsToPixels(i * stepTwips) * zoom, length, ...label });
  }
  return ticks;
}

/** What a marker says while it is dragged. */
export const formatValueForTooltip = (twips: number, unit: RulerUnit): string =>
  unit === "inch"
    ? `${(twips / TWIPS_PER_INCH).toFixed(2)}"`
    : `${(twips / TWIPS_PER_CM).toFixed(1)} cm`;

/** A dragged value in whole twips. The lower bound holds where the two cross. */
export const keepWithin = (min: number, value: number, max: number): number =>
  Math.round(Math.max(min, Math.min(value, max))) || 0;
