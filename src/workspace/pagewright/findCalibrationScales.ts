export interface CalibrationScales {
  /** Of the characters. */
  widthScale: number;
  /** Of the lines and the space between paragraphs. */
  verticalScale: number;
}

const PAGEWRIGHT_CALIBRATION_SCALES = [
  0.8, 0.9, 1, 1.1, 1.2, 1.3, 1.4, 1.5, 1.6, 1.75, 1.9, 2.1, 2.3, 2.5,
];
const PAGEWRIGHT_VERTICAL_CALIBRATION_SCALES = [0.85, 0.925, 1, 1.075, 1.15];
const PAGEWRIGHT_FINE_CALIBRATION_STEP = 0.025;
const PAGEWRIGHT_FINE_CALIBRATION_RADIUS = 0.15;
const PAGEWRIGHT_EXACT_CALIBRATION_STEPS = [0.0125, 0.00625, 0.003125];
const PAGEWRIGHT_EXACT_CALIBRATION_RADIUS_MULTIPLIER = 6;
const MIN_SCALE = 0.5;

/**
 * The scales with which the engine comes nearest to the editor's page count; the first of several.
 * `testScale` lays out the manuscript and answers how many pages too many it has. It is called up to
 * 600 times, and no more once a layout fits exactly.
 */
export async function findCalibrationScales(
  testScale: (scales: CalibrationScales) => Promise<number>,
): Promise<CalibrationScales> {
  let best = { widthScale: 1, verticalScale: 1 };
  let bestDelta = Number.POSITIVE_INFINITY;
  const tried = new Set<string>();

  // The lists are made before the call, so what is found meanwhile does not move them.
  const tryEach = async (widthScales: readonly number[], verticalScales: readonly number[]) => {
    for (const widthScale of widthScales) {
      for (const verticalScale of verticalScales) {
        if (bestDelta === 0) return;
        const key = `${widthScale} ${verticalScale}`;
        if (tried.has(key)) continue; // the finer lists meet places of the coarser ones
        tried.add(key);
        const delta = Math.abs(await testScale({ widthScale, verticalScale }));
        if (delta >= bestDelta) continue;
        bestDelta = delta;
        best = { widthScale, verticalScale };
      }
    }
  };

  for (const scale of PAGEWRIGHT_CALIBRATION_SCALES) await tryEach([scale], [scale]);
  await tryEach(
    createFineCalibrationScales(best.widthScale),
    PAGEWRIGHT_VERTICAL_CALIBRATION_SCALES.map((factor) => round(best.verticalScale * factor, 3)),
  );
  await tryEach([best.widthScale], createFineCalibrationScales(best.verticalScale));
  for (const step of PAGEWRIGHT_EXACT_CALIBRATION_STEPS) {
    await tryEach(
      createLocalCalibrationScales(best.widthScale, step),
      createLocalCalibrationScales(best.verticalScale, step),
    );
  }
  return best;
}

function createFineCalibrationScales(center: number): number[] {
  const scales: number[] = [];
  const end = center + PAGEWRIGHT_FINE_CALIBRATION_RADIUS + 0.0001;
  for (
    let scale = Math.max(MIN_SCALE, center - PAGEWRIGHT_FINE_CALIBRATION_RADIUS);
    scale <= end;
    scale += PAGEWRIGHT_FINE_CALIBRATION_STEP
  ) {
    scales.push(round(scale, 3));
  }
  return scales;
}

function createLocalCalibrationScales(center: number, step: number): number[] {
  const scales = new Set<number>();
  const radius = step * PAGEWRIGHT_EXACT_CALIBRATION_RADIUS_MULTIPLIER;
  const end = center + radius + step / 2;
  for (let scale = Math.max(MIN_SCALE, center - radius); scale <= end; scale += step) {
    scales.add(round(scale, 4));
  }
  return [...scales];
}

function round(value: number, decimalPlaces: number): number {
  const factor = 10 ** decimalPlaces;
  return Math.round(value * factor) / factor;
}
