import { memo, useMemo } from "react";
import { formatPx, roundPixels } from "../../../model/units";
import { generateTicks, type RulerUnit } from "./rulerScale";

interface RulerTicksProps {
  pageTwips: number;
  zoom: number;
  unit: RulerUnit;
  isVertical?: boolean;
}

/** How far the scale's lines reach from the page at most: its whole breadth. */
const BREADTH = 22;

/** The scale of one page. It stays as it is while markers are dragged over it. */
export const RulerTicks = memo(function RulerTicks(props: RulerTicksProps) {
  const { pageTwips, zoom, unit, isVertical = false } = props;
  const ticks = useMemo(() => generateTicks(pageTwips, zoom, unit), [pageTwips, zoom, unit]);
  // One element for all lines: the browser looks at every one whenever a letter is painted.
  const lines = ticks.map(({ position, length }) => {
    const middle = roundPixels(position) + 0.5;
    return isVertical ? `M${BREADTH} ${middle}h-${length}` : `M${middle} ${BREADTH}v-${length}`;
  });
  return (
    <>
      <svg className="docx-ruler__lines" aria-hidden="true">
        <path d={lines.join("")} />
      </svg>
      {ticks.map(({ position, label }) => {
        const place = isVertical ? { top: formatPx(position) } : { left: formatPx(position) };
        return (
          label && (
            <b key={position} className="docx-ruler__number" style={place}>
              {label}
            </b>
          )
        );
      })}
    </>
  );
});
