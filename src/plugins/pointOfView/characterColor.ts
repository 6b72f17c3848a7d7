/** Always the same colour for the same text. Saturation and lightness are percentages. */
export function stringToColor(text: string, saturation = 70, lightness = 60): string {
  let hash = 0;
  for (let index = 0; index < text.length; index++) {
    hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
  }
  return `hsl(${((hash % 360) + 360) % 360}, ${saturation}%, ${lightness}%)`;
}

/** For a colour of `stringToColor`; any other gives a grey. */
export function colorWithAlpha(color: string, alpha: number): string {
  const parts = /^hsl\((\d+), (\d+)%, (\d+)%\)$/.exec(color);
  if (!parts) return `rgba(128, 128, 128, ${alpha})`;
  const [, hue, saturation, lightness] = parts;
  return `hsla(${hue}, ${saturation}%, ${lightness}%, ${alpha})`;
}
