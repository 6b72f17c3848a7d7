/*
 * Keeps one calibration per book in the page's storage and gives it back when the book is opened
 * again. What is read counts as unknown until each number in it has been checked, so a damaged
 * entry ends as null and not as a wrong measure. Saving and loading build their key with the same
 * function.
 */
import { isRecord } from "../../model/isRecord";
import { keepStored, readStored } from "../../services/pageStorage";
import type { CalibrationScales } from "./findCalibrationScales";
import type { PagewrightTextMetrics } from "./pagewrightRecords";

/** How the engine measures the text of one book to fill as many pages as the editor. */
export interface PagewrightCalibration extends CalibrationScales {
  config: PagewrightTextMetrics;
}

const PAGEWRIGHT_CALIBRATION_STORAGE_PREFIX = "quilldesk.pagewrightCalibration.v1";

const pagewrightCalibrationStorageKey = (bookId: string) =>
  `${PAGEWRIGHT_CALIBRATION_STORAGE_PREFIX}.${bookId}`;

/** Null when there is none that can be used: then the book is calibrated anew. */
export function loadStoredPagewrightCalibration(bookId: string): PagewrightCalibration | null {
  const calibration = readStored(pagewrightCalibrationStorageKey(bookId));
  return isCalibration(calibration) ? calibration : null;
}

/**
 * One bad number refuses the whole entry: a width scale of 0, for instance, makes loading return
 * null even if the rest is sound.
 */
const isCalibration = (value: unknown): value is PagewrightCalibration =>
  isRecord(value) &&
  isPositiveFiniteNumber(value.widthScale) &&
  isPositiveFiniteNumber(value.verticalScale) &&
  hasUsableStoredPagewrightConfig(value);

const hasUsableStoredPagewrightConfig = ({ config }: Record<string, unknown>) =>
  isRecord(config) &&
  isPositiveFiniteNumber(config.charWidthPx) &&
  isPositiveFiniteNumber(config.lineHeightPx) &&
  isPositiveFiniteNumber(config.paragraphSpacingPx);

const isPositiveFiniteNumber = (value: unknown) =>
  typeof value === "number" && Number.isFinite(value) && value > 0;

export function saveStoredPagewrightCalibration(
  bookId: string,
  { widthScale, verticalScale, config }: PagewrightCalibration,
): void {
  const updatedAt = new Date().toISOString();
  // The fields are picked by name, so nothing else that the caller's object carries is stored. The
  // time is written along but is not checked on loading.
  const calibration = { widthScale, verticalScale, config, updatedAt };
  keepStored(pagewrightCalibrationStorageKey(bookId), calibration);
}
