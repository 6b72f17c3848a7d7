import type { ComponentProps, MouseEvent, ReactNode } from "react";
import { createPortal } from "react-dom";
import type { TabStop } from "../../../model/formatting";
import { TWIPS_PER_INCH } from "../../../model/units";
import { cn } from "../../../ui/cn";

interface IndentTriangleProps extends ComponentProps<"div"> {
  label: string;
  left: string;
  /** From the lower edge of the ruler, not down from the upper one. */
  pointsUp?: boolean;
}

export const IndentTriangle = ({ label, left, pointsUp, ...rest }: IndentTriangleProps) => (
  <div
    {...rest}
    role="img"
    aria-label={label}
    title={label}
    className={cn("docx-ruler__indent", pointsUp && "points-up")}
    style={{ left }}
  />
);

const TAB_SYMBOLS = new Map([
  ["left", "L"],
  ["center", "C"],
  ["right", "R"],
  ["decimal", "D"],
  ["bar", "|"],
]);

interface TabStopMarkerProps {
  stop: TabStop;
  left: string;
  onRemove: () => void;
}

export function TabStopMarker({ stop, left, onRemove }: TabStopMarkerProps) {
  const { alignment, position } = stop;
  const handleDoubleClick = (event: MouseEvent) => {
    event.stopPropagation();
    onRemove();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the ruler is for the pointer alone.
    <div
      className="docx-ruler__tab"
      style={{ left }}
      title={`${alignment} tab at ${(position / TWIPS_PER_INCH).toFixed(2)}"`}
      onDoubleClick={handleDoubleClick}
    >
      {TAB_SYMBOLS.get(alignment) ?? "L"}
    </div>
  );
}

/** How far above the ruler the value stands, in pixels. */
const TOOLTIP_DISTANCE = 22;

interface DragTooltipProps {
  /** Of the pointer, in the window. */
  x: number;
  /** Of the ruler's upper edge. */
  y: number;
  children: ReactNode;
}

/** The value of the marker that is being dragged. The row in which the ruler scrolls would cut it off. */
export const DragTooltip = ({ x, y, children }: DragTooltipProps) =>
  createPortal(
    <div className="ui-tooltip docx-ruler__value" style={{ left: x, top: y - TOOLTIP_DISTANCE }}>
      {children}
    </div>,
    document.body,
  );
