/*
 * Turns lengths in twips into text, inches first and millimetres in brackets, each rounded from
 * the twips themselves so that neither carries the other's rounding.
 */
import { TWIPS_PER_INCH } from "../../model/units";

const TWIPS_PER_MM = 56.6925;

/** Such as "8.5 × 11 in (215.9 × 279.4 mm)"; null when a side is unknown. */
export function formatPageSize(
  widthTwips: number | null,
  heightTwips: number | null,
): string | null {
  if (widthTwips === null || heightTwips === null) return null;
  const inches = `${toInches(widthTwips)} × ${toInches(heightTwips)} in`;
  return `${inches} (${toMillimetres(widthTwips)} × ${toMillimetres(heightTwips)} mm)`;
}

/** Such as "1 in (25.4 mm)". */
export const formatTwips = (twips: number | null): string | null =>
  twips === null ? null : `${toInches(twips)} in (${toMillimetres(twips)} mm)`;

/**
 * Two decimals at most, without trailing zeros: 11907 twips give 8.27, and 12240 give 8.5.
 */
const toInches = (twips: number) => Math.round((twips / TWIPS_PER_INCH) * 100) / 100;
const toMillimetres = (twips: number) => Math.round((twips / TWIPS_PER_MM) * 10) / 10;
