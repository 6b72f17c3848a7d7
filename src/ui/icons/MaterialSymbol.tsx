import { iconMap } from "./iconMap";
import { defaultSize, type IconProps } from "./SvgIcon";

/** Draws an icon by the name of its symbol, such as "format_bold". A name without one stands there itself. */
export function MaterialSymbol({ name, ...icon }: IconProps & { name: string }) {
  // Own keys only: "constructor" is no icon.
  const Icon = Object.hasOwn(iconMap, name) ? iconMap[name] : undefined;
  if (Icon) return <Icon {...icon} />;
  console.warn(`Icon not found: ${name}`);
  const { size = defaultSize, className = "", style } = icon;
  return (
    <span className={className} style={{ fontSize: size, width: size, height: size, ...style }}>
      {name}
    </span>
  );
}
