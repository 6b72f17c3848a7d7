export interface PageSizePreset {
  id: string;
  /** What the author reads. */
  label: string;
  /** Of the upright page. */
  widthTwips: number;
  heightTwips: number;
}

/** The page sizes on offer, in the order of the list. */
export const PAGE_SIZE_PRESETS: readonly PageSizePreset[] = [
  { id: "letter", label: "US Letter", widthTwips: 12240, heightTwips: 15840 },
  { id: "a4", label: "A4", widthTwips: 11906, heightTwips: 16838 },
  { id: "a5", label: "A5", widthTwips: 8391, heightTwips: 11906 },
  { id: "trade-6x9", label: "6″ × 9″ (trade)", widthTwips: 8640, heightTwips: 12960 },
  { id: "digest-5x8", label: "5″ × 8″ (digest)", widthTwips: 7200, heightTwips: 11520 },
  { id: "royal-6x9", label: "7″ × 10″", widthTwips: 10080, heightTwips: 14400 },
];

/** The id of the preset with exactly this size, upright or lying; null when there is none. */
export function presetFor(widthTwips: number | null, heightTwips: number | null): string | null {
  if (widthTwips === null || heightTwips === null) return null;
  const shorter = Math.min(widthTwips, heightTwips);
  const longer = Math.max(widthTwips, heightTwips);
  const preset = PAGE_SIZE_PRESETS.find(
    (one) => one.widthTwips === shorter && one.heightTwips === longer,
  );
  return preset?.id ?? null;
}
