/**
 * Sorts a tension figure into one of three shared levels and hands out its label or its bare
 * colour channels; 30 is already Medium and 70 already High.
 */
interface TensionLevel {
  label: string;
  /** Red, green and blue. */
  color: string;
}

const LOW: TensionLevel = { label: "Low", color: "34, 197, 94" };
const MEDIUM: TensionLevel = { label: "Medium", color: "250, 204, 21" };
const HIGH: TensionLevel = { label: "High", color: "239, 68, 68" };

const getLevel = (tension: number) => (tension < 30 ? LOW : tension < 70 ? MEDIUM : HIGH);

export const getTensionLabel = (tension: number) => getLevel(tension).label;

export const getTensionColor = (tension: number) => getLevel(tension).color;
