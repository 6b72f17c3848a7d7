import { createFullRequest } from "./createShadowSidecarRequest";
import { type CalibrationScales, findCalibrationScales } from "./findCalibrationScales";
import type { PagewrightConfig, PagewrightExtractedDocument } from "./pagewrightRecords";
import { runPagewrightAddon } from "./runPagewrightAddon";
import type { PagewrightCalibration } from "./storedCalibration";

interface CalibrationTask {
  document: PagewrightExtractedDocument;
  /** With the usual text on the pages of now. */
  config: PagewrightConfig;
  /** The editor's count, which the engine is to reach. */
  pageCount: number;
  /** Waited for before each of the many layouts; a failure ends the calibration. */
  quietMoment: () => Promise<void>;
}

/** Scales the engine's text until the manuscript fills as many pages as in the editor, or nearly. */
export async function calibratePagewright({
  document,
  config,
  pageCount,
  quietMoment,
}: CalibrationTask): Promise<{ calibration: PagewrightCalibration; isExact: boolean }> {
  const testScale = async (scales: CalibrationScales) => {
    await quietMoment();
    const request = createFullRequest(document, scalePagewrightConfig2d(config, scales));
    return (await runPagewrightAddon(request)).pageCount - pageCount;
  };
  const scales = await findCalibrationScales(testScale);
  const delta = await testScale(scales); // the engine keeps what it has laid out last
  return {
    calibration: { ...scales, config: scalePagewrightConfig2d(config, scales) },
    isExact: delta === 0,
  };
}

const scalePagewrightConfig2d = (
  config: PagewrightConfig,
  { widthScale, verticalScale }: CalibrationScales,
): PagewrightConfig => ({
  ...config,
  charWidthPx: config.charWidthPx * widthScale,
  lineHeightPx: config.lineHeightPx * verticalScale,
  paragraphSpacingPx: config.paragraphSpacingPx * verticalScale,
});
