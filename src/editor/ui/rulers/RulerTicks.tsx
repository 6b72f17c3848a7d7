import { memo, useMemo } from "react";
import { formatPx } from "../../../model/units";
import { generateTicks, type RulerUnit } from "./rulerScale";

interface RulerTicksProps {
  pageTwips: number;
  zoom: number;
  unit: RulerUnit;
  isVertical?: boolean;
}

/** The scale of one page. It stays as it is while markers are dragged over it. */
export const RulerTicks = memo(function RulerTicks(props: RulerTicksProps) {
  const { pageTwips, zoom, unit, isVertical = false } = props;
  const ticks = useMemo(() => generateTicks(pageTwips, zoom, unit), [pageTwips, zoom, unit]);
  return ticks.map(({ position, length, label }) => {
    const place = isVertical ? { top: formatPx(position) } : { left: formatPx(position) };
    return (
      <span key={position} className="docx-ruler__tick" style={place}>
        <i style={isVertical ? { width: length } : { height: length }} />
        {label && <b>{label}</b>}
      </span>
    );
  });
});
