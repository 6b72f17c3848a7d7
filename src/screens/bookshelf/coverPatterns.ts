// What is printed on a cover, as outlines on 58 × 87 px below the title.

interface CoverPattern {
  lines: string;
  filled?: string;
}

/**
 * Starts at the leftmost point and draws two half circles, since an SVG arc that ends where it
 * starts draws nothing.
 */
const circle = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0`;

const range = (count: number) => Array.from({ length: count }, (_, index) => index);

/**
 * The centre is 1 px above the lower edge, so little more than the upper half of a ring lies on
 * the cover.
 */
const rings = [6, 13.5, 21, 28.5, 36].map((radius) => circle(29, 86, radius)).join("");

const waves = [50, 58, 66, 74].map((y) => `M6 ${y}q5.75 -6 11.5 0t11.5 0 11.5 0 11.5 0`).join("");

const FILLED_DOT = 6;
/**
 * Four columns and three rows. Index 6 is column 2 of row 1, at x 36 and y 62.
 */
const dots = range(12).map((index) => ({ x: 12 + (index % 4) * 12, y: 50 + 12 * (index >> 2) }));

/**
 * The steps 17 and 23 share no factor with 49 and 38, so no two of the 26 drops have the same x or
 * y. They look scattered but come out the same on every load.
 */
const rain = range(26)
  .map((drop) => `M${7 + ((drop * 17) % 49)} ${44 + ((drop * 23) % 38)}v5`)
  .join("");

const rays = range(13)
  .map((index) => {
    // Twelve steps between 13 rays span the half circle from left to right. Index 6 points
    // straight up, from y 71 to y 55.
    const angle = (index * Math.PI) / 12;
    const at = (radius: number) =>
      `${(29 - radius * Math.cos(angle)).toFixed(1)} ${(80 - radius * Math.sin(angle)).toFixed(1)}`;
    return `M${at(9)}L${at(25)}`;
  })
  .join("");

const road = "M12 84L27 44M46 84L31 44M29 80v-6M29 69v-5M29 60v-4";

const text = [42, 29, 38, 25, 34, 21, 30, 39, 26]
  .map((width, index) => `M9 ${(46 + 4.4 * index).toFixed(1)}h${width}`)
  .join("");

export const COVER_PATTERNS: readonly CoverPattern[] = [
  { lines: rings },
  { lines: rays, filled: circle(29, 80, 5) },
  {
    lines: dots.map(({ x, y }) => circle(x, y, 3)).join(""),
    filled: circle(dots[FILLED_DOT]!.x, dots[FILLED_DOT]!.y, 4.4),
  },
  { lines: waves },
  { lines: rain },
  { lines: road },
  { lines: text },
];
