/**
 * Pairs zoom factors with labels and names other factors too, by rounding them to a whole
 * percentage.
 */
export interface ZoomLevel {
  /** 1 is the size of the printed page. */
  value: number;
  label: string;
}

export const DEFAULT_ZOOM_LEVELS: readonly ZoomLevel[] = [
  { value: 0.5, label: "50%" },
  { value: 0.75, label: "75%" },
  { value: 1, label: "100%" },
  { value: 1.25, label: "125%" },
  { value: 1.5, label: "150%" },
  { value: 2, label: "200%" },
];

/** What 0.7499 or 0.9 is called. */
export function labelZoom(value: number, levels: readonly ZoomLevel[]): string {
  // The tolerance absorbs small deviations: 0.7499 is 0.0001 from 0.75 and reads "75%", while 0.9
  // is near no level and becomes "90%".
  const level = levels.find((each) => Math.abs(each.value - value) < 0.001);
  return level?.label ?? `${Math.round(value * 100)}%`;
}
