import type { MediaFile } from "../document";

const MIME_TYPES = new Map(
  Object.entries({
    png: "image/png",
    jpg: "image/jpeg",
    jpeg: "image/jpeg",
    gif: "image/gif",
    bmp: "image/bmp",
    tif: "image/tiff",
    tiff: "image/tiff",
    wmf: "image/x-wmf",
    emf: "image/x-emf",
    svg: "image/svg+xml",
    webp: "image/webp",
  }),
);

export const getMediaMimeType = (path: string): string =>
  MIME_TYPES.get(path.slice(path.lastIndexOf(".") + 1).toLowerCase()) ?? "application/octet-stream";

/**
 * The package's media files by their paths and, since relationships leave it out, by their paths
 * without "word/" as well.
 */
export function buildMediaMap(media: ReadonlyMap<string, Uint8Array>): Map<string, MediaFile> {
  const files = new Map<string, MediaFile>();
  for (const [path, data] of media) {
    const mimeType = getMediaMimeType(path);
    const file: MediaFile = {
      path,
      filename: path.slice(path.lastIndexOf("/") + 1),
      mimeType,
      data,
      dataUrl: `data:${mimeType};base64,${encodeBase64(data)}`,
    };
    files.set(path, file);
    if (path.startsWith("word/")) files.set(path.slice("word/".length), file);
  }
  return files;
}

// Three bytes give four characters: blocks of whole threes need no padding but the last.
const BLOCK_BYTES = 3 * 8192;

function encodeBase64(data: Uint8Array): string {
  let text = "";
  for (let start = 0; start < data.length; start += BLOCK_BYTES) {
    text += btoa(String.fromCharCode(...data.subarray(start, start + BLOCK_BYTES)));
  }
  return text;
}
