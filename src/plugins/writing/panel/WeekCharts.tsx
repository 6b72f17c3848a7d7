/*
 * Draws two small Recharts charts over the same weeks: typing speed as an area, focus score as
 * bars. The weeks are first mapped to flat points, and the props for size, axes and tooltip are
 * built once and spread into both charts, so that their weeks line up. The component is a default
 * export because it is loaded lazily.
 */
import { Area, AreaChart, Bar, BarChart, CartesianGrid, Tooltip, XAxis, YAxis } from "recharts";
import type { WeeklyWritingStats } from "../../../services/records/writingProfile";

/** What the window leaves between its edges. */
const WIDTH_PX = 340;
const SPEED_HEIGHT_PX = 90;
const FOCUS_HEIGHT_PX = 80;

/** `weeks` are in the order of time. */
export default function WeekCharts({ weeks }: { weeks: readonly WeeklyWritingStats[] }) {
  // Drops the first five characters of the date, so YYYY-MM-DD becomes MM-DD. A missing figure is
  // drawn as 0, not as a gap.
  const data = weeks.map(({ weekStart, avgWpm = 0, focusScore = 0 }) => ({
    week: weekStart.slice(5),
    avgWpm,
    focusScore,
  }));
  const size = { data, width: WIDTH_PX, margin: { top: 6, right: 8, bottom: 0, left: 0 } };
  // The library writes its colours into the elements, where no rule reaches them.
  const ticks = { tick: { fill: "var(--doc-text-muted)" }, tickLine: false };
  // Labels that would come closer than 16 pixels to each other are left out, which keeps many
  // weeks readable.
  const weekAxis = { ...ticks, dataKey: "week", height: 18, minTickGap: 16 };
  // Shared by both charts; the focus chart adds a fixed domain of 0 to 100, while the speed scale
  // follows its data.
  const valueAxis = { ...ticks, width: 30, tickCount: 3, axisLine: false };
  const tooltip = { cursor: false, separator: " ", isAnimationActive: false };
  return (
    <div className="writing-charts">
      <figure>
        <figcaption>WPM trend (weekly avg)</figcaption>
        <AreaChart aria-label="WPM trend" {...size} height={SPEED_HEIGHT_PX}>
          <CartesianGrid strokeDasharray="3 3" vertical={false} />
          <XAxis {...weekAxis} />
          <YAxis {...valueAxis} allowDecimals={false} />
          <Tooltip {...tooltip} />
          <Area dataKey="avgWpm" name="WPM" isAnimationActive={false} />
        </AreaChart>
      </figure>
      <figure>
        <figcaption>Focus score (weekly)</figcaption>
        <BarChart aria-label="Focus score" {...size} height={FOCUS_HEIGHT_PX}>
          <CartesianGrid strokeDasharray="3 3" vertical={false} />
          <XAxis {...weekAxis} />
          <YAxis {...valueAxis} domain={[0, 100]} />
          <Tooltip {...tooltip} />
          <Bar dataKey="focusScore" name="Focus" maxBarSize={28} isAnimationActive={false} />
        </BarChart>
      </figure>
    </div>
  );
}
