/** Arithmetic on colours given as six hexadecimal digits without "#". */

export type Rgb = Readonly<{ red: number; green: number; blue: number }>;
/** Hue in degrees, saturation and lightness from 0 to 1. */
export type Hsl = Readonly<{ hue: number; saturation: number; lightness: number }>;

/** Goes the share `tint` of the way to white. */
export function applyTint(hex: string, tint: number): string {
  if (tint >= 1) return "FFFFFF";
  if (tint <= 0) return hex;
  return changeLightness(hex, (lightness) => lightness + (1 - lightness) * tint);
}

/** Keeps the share `shade` of the lightness. */
export function applyShade(hex: string, shade: number): string {
  if (shade <= 0) return "000000";
  if (shade >= 1) return hex;
  return changeLightness(hex, (lightness) => lightness * shade);
}

function changeLightness(hex: string, change: (lightness: number) => number): string {
  const { red, green, blue } = hexToRgb(hex);
  const hsl = rgbToHsl(red, green, blue);
  const rgb = hslToRgb(hsl.hue, hsl.saturation, change(hsl.lightness));
  return rgbToHex(rgb.red, rgb.green, rgb.blue);
}

/** The share that a tint or shade byte such as "BF" stands for; 1 when it says nothing. */
export function parseModifierValue(modifier: string | undefined): number {
  const byte = parseHex(modifier ?? "");
  return byte === null ? 1 : byte / 255;
}

/** Digits that are none count as 0, missing ones too. */
export function hexToRgb(hex: string): Rgb {
  const digits = hex.padStart(6, "0");
  const channel = (start: number) => parseHex(digits.slice(start, start + 2)) ?? 0;
  return { red: channel(0), green: channel(2), blue: channel(4) };
}

/** The number at the start of `text`, or null when there is none. */
function parseHex(text: string): number | null {
  const digits = /^[\da-f]+/i.exec(text);
  return digits && Number.parseInt(digits[0], 16);
}

export function rgbToHex(red: number, green: number, blue: number): string {
  return [red, green, blue]
    .map((channel) => channel.toString(16).padStart(2, "0"))
    .join("")
    .toUpperCase();
}

export function rgbToHsl(red: number, green: number, blue: number): Hsl {
  const [r, g, b] = [red / 255, green / 255, blue / 255];
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const lightness = (max + min) / 2;
  if (max === min) return { hue: 0, saturation: 0, lightness };

  const range = max - min;
  const saturation = range / (lightness > 0.5 ? 2 - max - min : max + min);
  let sixths: number;
  if (r === max) sixths = (g - b) / range + (g < b ? 6 : 0);
  else if (g === max) sixths = (b - r) / range + 2;
  else sixths = (r - g) / range + 4;
  return { hue: (sixths / 6) * 360, saturation, lightness };
}

export function hslToRgb(hue: number, saturation: number, lightness: number): Rgb {
  const turn = hue / 360;
  const q =
    lightness < 0.5
      ? lightness * (1 + saturation)
      : lightness + saturation - lightness * saturation;
  const p = 2 * lightness - q;
  const channel = (position: number) => Math.round(channelAt(p, q, position) * 255);
  return { red: channel(turn + 1 / 3), green: channel(turn), blue: channel(turn - 1 / 3) };
}

function channelAt(p: number, q: number, position: number): number {
  let t = position;
  if (t < 0) t += 1;
  if (t > 1) t -= 1;
  if (t < 1 / 6) return p + (q - p) * 6 * t;
  if (t < 1 / 2) return q;
  if (t < 2 / 3) return p + (q - p) * (2 / 3 - t) * 6;
  return p;
}
