/** CSS pixels per inch; `PIXELS_PER_INCH` is the same. */
export const STANDARD_DPI = 96;
export const PIXELS_PER_INCH = STANDARD_DPI;
export const TWIPS_PER_INCH = 1440;
export const HALF_POINTS_PER_INCH = 144;
export const EIGHTHS_PER_INCH = 576;
export const EMU_PER_INCH = 914400;

// Divided first and multiplied then: that order gives 1440 twips exactly 96 pixels.
export const twipsToPixels = (twips: number) => (twips / TWIPS_PER_INCH) * STANDARD_DPI;
export const pixelsToTwips = (pixels: number) => (pixels / STANDARD_DPI) * TWIPS_PER_INCH;
export const halfPointsToPixels = (halfPoints: number) =>
  (halfPoints / HALF_POINTS_PER_INCH) * STANDARD_DPI;
export const halfPointsToPoints = (halfPoints: number) => halfPoints / 2;
export const pointsToHalfPoints = (points: number) => points * 2;
export const ptToPx = (pt: number) => (pt * PIXELS_PER_INCH) / 72;
export const eighthsToPixels = (eighths: number) => (eighths / EIGHTHS_PER_INCH) * STANDARD_DPI;

/** Whole pixels; 0 for an absent length. */
export const emuToPixels = (emu: number | null | undefined) =>
  Math.round(((emu ?? 0) * PIXELS_PER_INCH) / EMU_PER_INCH) || 0;
/** Whole EMU. */
export const pixelsToEmu = (pixels: number) =>
  Math.round((pixels * EMU_PER_INCH) / PIXELS_PER_INCH);

/** Halves go up, towards positive infinity. */
export function roundPixels(pixels: number, decimalPlaces = 2): number {
  const factor = 10 ** decimalPlaces;
  return Math.round(pixels * factor) / factor;
}

/** A CSS length with at most two decimals, such as "6.67px". */
export const formatPx = (pixels: number) => `${roundPixels(pixels) || 0}px`;
