import "./Slider.css";
import type { ComponentProps, CSSProperties } from "react";
import { cn } from "./cn";

interface SliderProps extends Omit<ComponentProps<"input">, "type" | "value" | "onChange"> {
  value: number;
  min: number;
  max: number;
  onChange: (value: number) => void;
}

/** A place between two ends. It needs a name: an `aria-label`, or a label for its `id`. */
export function Slider({ onChange, className, style, ...rest }: SliderProps) {
  const { value, min, max } = rest;
  const filled = max > min ? (100 * (value - min)) / (max - min) : 0;
  return (
    <input
      type="range"
      onChange={({ target }) => onChange(target.valueAsNumber)}
      {...rest}
      className={cn("ui-slider", className)}
      style={{ "--ui-filled": `${filled}%`, ...style } as CSSProperties}
    />
  );
}
