import { isPictureAddress, mimeTypeOfAddress } from "../../model/read/packedPictures";
import { isShownByBrowsers } from "../../model/shownPictures";

/** Whether there is a picture, and a browser can show it. */
export const canBeShown = (src: string) => src !== "" && isShownByBrowsers(mimeTypeOf(src));

const mimeTypeOf = (src: string) =>
  isPictureAddress(src) ? mimeTypeOfAddress(src) : (/^data:([^;,]*)/.exec(src)?.[1] ?? "");

/** The address of a quiet frame with a picture's name, in place of one that no browser can show. */
export function drawPictureFrame(name: string, width: number, height: number): string {
  const text = name.replace(/[&<]/g, (char) => `&#${char.charCodeAt(0)};`);
  const frame = [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">`,
    '<rect width="100%" height="100%" fill="#f7f6f3" stroke="#d5d2ca" stroke-width="2"/>',
    '<text x="50%" y="50%" text-anchor="middle" dominant-baseline="middle"',
    ` font-family="sans-serif" font-size="12" fill="#77736a">${text}</text></svg>`,
  ];
  return `data:image/svg+xml,${encodeURIComponent(frame.join(""))}`;
}
