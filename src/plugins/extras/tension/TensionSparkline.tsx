/*
 * Draws tension values as a small SVG curve with two guides, and the titles of the first and last
 * points below it. Places are scaled to the range of the data, while colours come from the
 * unscaled tension.
 */
import "./TensionSparkline.css";
import type { ChapterPlace } from "../../../services/records/manuscriptAnalysis";
import { getTensionColor } from "../../tension/tensionLevel";

/** `tension` runs from 0 to 100. */
export interface TensionPoint extends ChapterPlace {
  tension: number;
}

const WIDTH = 192;
const HEIGHT = 56;
const PADDING = 6;
const INNER_WIDTH = WIDTH - 2 * PADDING;
const INNER_HEIGHT = HEIGHT - 2 * PADDING;

/** The story's tension from its beginning to its end. */
export function TensionSparkline({ data }: { data: readonly TensionPoint[] }) {
  if (data.length < 2) return <p>No tension data yet — run analysis first</p>;
  const tensions = data.map(({ tension }) => tension);
  // With 1 and 0 among the bounds the range is never zero, so `toY` can divide by it even when
  // each tension is 0.
  const highest = Math.max(1, ...tensions);
  const lowest = Math.min(0, ...tensions);
  // SVG's y grows downwards, hence `1 -`. For tensions from 0 to 80, 80 lies at 6, 40 at 28 and 0
  // at 50.
  const toY = (tension: number) =>
    PADDING + INNER_HEIGHT * (1 - (tension - lowest) / (highest - lowest));
  // Spread evenly by index, not by chapter: three points lie at x 6, 96 and 186.
  const points = data.map(({ tension }, index) => ({
    tension,
    x: PADDING + (index / (data.length - 1)) * INNER_WIDTH,
    y: toY(tension),
  }));
  // `share` is of the drawn range, not a tension: with a highest value of 80, 0.7 marks 56.
  const toGuide = (share: number) => {
    const y = toY(lowest + share * (highest - lowest));
    return `M${PADDING} ${y}h${INNER_WIDTH}`;
  };
  return (
    <figure className="tension-sparkline">
      <svg width={WIDTH} height={HEIGHT} role="img" aria-label="Tension">
        <path className="tension-sparkline__high" d={toGuide(0.7)} />
        <path className="tension-sparkline__low" d={toGuide(0.3)} />
        {points.slice(1).map((point, index) => {
          // `slice(1)` moves the indexes by one, so the same index in `points` is the point
          // before.
          const before = points[index]!;
          const mean = (before.tension + point.tension) / 2;
          return (
            <line
              key={point.x}
              x1={before.x}
              y1={before.y}
              x2={point.x}
              y2={point.y}
              stroke={`rgba(${getTensionColor(mean)}, 0.85)`}
            />
          );
        })}
        {points.map(({ x, y, tension }) => (
          <circle key={x} cx={x} cy={y} r="2" fill={`rgb(${getTensionColor(tension)})`} />
        ))}
      </svg>
      <figcaption>
        <span>{data[0]?.title ?? "Start"}</span>
        <span>{data.at(-1)?.title ?? "End"}</span>
      </figcaption>
    </figure>
  );
}
