/** How typing is accompanied on the page. */
export interface CursorEffectsConfig {
  enabled: boolean;
  style: "particle" | "ripple" | "glow" | "ink" | "typewriter";
  /** "adaptive" grows with the typing speed. */
  speedMode: "adaptive" | "consistent";
  /** A factor; 1 when absent. */
  size?: number;
  /** A CSS colour. */
  color?: string;
  /** Only heard in the typewriter style. */
  soundEnabled?: boolean;
}
