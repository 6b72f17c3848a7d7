import {
  BarChart,
  type BarShapeProps,
  Bar as Column,
  Tooltip,
  type TooltipContentProps,
  XAxis,
  YAxis,
} from "recharts";

export interface Bar {
  label: string;
  value: number;
  /** Where the author is. */
  isNow: boolean;
}

interface BarsProps {
  /** The accessible name. The arrow keys lead from bar to bar. */
  label: string;
  /** The last ones are shown. */
  bars: readonly Bar[];
  height: number;
}

/** What the panels leave between their edges. */
const WIDTH_PX = 311;
/** More would leave no room between the gaps. */
const MAX_BARS = 26;

const TICK = { fill: "var(--doc-text-muted)" };

export default function Bars({ label, bars, height }: BarsProps) {
  return (
    <BarChart
      aria-label={label}
      width={WIDTH_PX}
      height={height}
      data={bars.slice(-MAX_BARS)}
      margin={{ top: 6, right: 0, bottom: 0, left: 0 }}
      barCategoryGap={3}
    >
      <XAxis
        dataKey="label"
        height={20}
        tickLine={false}
        interval="preserveStartEnd"
        minTickGap={16}
        tick={TICK}
      />
      <YAxis
        width={32}
        tickCount={3}
        allowDecimals={false}
        tickLine={false}
        axisLine={false}
        tickFormatter={shortNumber}
        tick={TICK}
      />
      <Tooltip cursor={false} isAnimationActive={false} content={BarTip} />
      <Column dataKey="value" shape={drawBar} isAnimationActive={false} />
    </BarChart>
  );
}

function BarTip({ active, payload, label }: TooltipContentProps) {
  const value = payload?.[0]?.value;
  if (!active || value === undefined) return null;
  return (
    <p className="panel-chart__tip">
      {label}: <b>{value.toLocaleString()}</b>
    </p>
  );
}

/** The mark lies on the bar of now, below a line of ink. */
function drawBar({ x, y, width, height, payload }: BarShapeProps) {
  if (!height) return <g />;
  const { isNow }: Bar = payload;
  return (
    <g className={isNow ? "is-now" : undefined}>
      <rect x={x} y={y} width={width} height={height} />
      {isNow && <rect x={x} y={y} width={width} height={Math.min(2, height)} />}
    </g>
  );
}

const shortNumber = (value: number) => (value >= 1000 ? `${value / 1000}k` : String(value));
