import type { CSSProperties, ReactNode } from "react";

export const defaultSize = 20;

export interface IconProps {
  /** Width and height in pixels. */
  size?: number;
  className?: string;
  style?: CSSProperties;
}

export type IconComponent = (props: IconProps) => ReactNode;

/** The frame of every icon of the set. What holds it gives it its name and its colour. */
export const SvgIcon = ({
  size = defaultSize,
  className = "",
  style,
  children,
}: IconProps & { children: ReactNode }) => (
  <svg
    width={size}
    height={size}
    viewBox="0 -960 960 960"
    fill="currentColor"
    aria-hidden="true"
    className={className}
    style={{ display: "inline-flex", flexShrink: 0, ...style }}
  >
    {children}
  </svg>
);

/** Makes an icon of one outline. */
export const glyph =
  (outline: string): IconComponent =>
  (props) => (
    <SvgIcon {...props}>
      <path d={outline} />
    </SvgIcon>
  );
