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

/** Whether a package can hold such a file, and have it read again as what it is. */
export const isMediaMimeType = (type: string) => [...MIME_TYPES.values()].includes(type);

export const buildMediaMap = (media: ReadonlyMap<string, Uint8Array>): Map<string, MediaFile> =>
  mapMediaFiles([...media].map(([path, data]) => createMediaFile(path, data)));

/**
 * The package's media files by their paths and, since relationships leave it out, by their paths
 * without "word/" as well.
 */
export function mapMediaFiles(files: readonly MediaFile[]): Map<string, MediaFile> {
  const byPath = new Map<string, MediaFile>();
  for (const file of files) {
    byPath.set(file.path, file);
    if (file.path.startsWith("word/")) byPath.set(file.path.slice("word/".length), file);
  }
  return byPath;
}

function createMediaFile(path: string, data: Uint8Array): MediaFile {
  const mimeType = getMediaMimeType(path);
  let dataUrl: string | undefined;
  return {
    path,
    filename: getFilename(path),
    mimeType,
    data,
    // A third larger than the data, and most are never asked for.
    get dataUrl() {
      dataUrl ??= writeDataUrl(mimeType, data);
      return dataUrl;
    },
  };
}

export const getFilename = (path: string) => path.slice(path.lastIndexOf("/") + 1);

export const writeDataUrl = (mimeType: string, data: Uint8Array) =>
  `data:${mimeType};base64,${encodeBase64(data)}`;

// Three bytes give four characters: blocks of whole threes need no padding but the last.
const BLOCK_BYTES = 3 * 8192;

function encodeBase64(data: Uint8Array): string {
  let text = "";
  for (let start = 0; start < data.length; start += BLOCK_BYTES) {
    // Four times as quick as with "...", which asks for each byte.
    const characters = Reflect.apply(
      String.fromCharCode,
      null,
      data.subarray(start, start + BLOCK_BYTES),
    );
    text += btoa(characters);
  }
  return text;
}
