import { memo, useMemo } from "react";
import { roundPixels } from "../../../model/units";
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
  // One picture for all: the browser looks at every element with a place of its own at each letter.
  const lines = ticks.map(({ position, length }) => {
    const middle = roundPixels(position) + 0.5;
    return isVertical ? `M${BREADTH} ${middle}h-${length}` : `M${middle} ${BREADTH}v-${length}`;
  });
  return (
    <svg className="docx-ruler__lines" aria-hidden="true">
      <path d={lines.join("")} />
      {ticks.map(
        ({ position, label }) =>
          label && (
            <text
              key={position}
              {...(isVertical ? { x: 4, y: position } : { x: position, y: 7.5 })}
            >
              {label}
            </text>
          ),
      )}
    </svg>
  );
});
