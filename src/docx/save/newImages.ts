import type { BlockContent, MediaFile } from "../../model/document";
import type { Image } from "../../model/drawing";
import { pauseIfDue } from "../../model/pauseIfDue";
import { findPicture } from "../../model/read/packedPictures";
import { NAMESPACES } from "../write/namespaces";
import type { DocxArchive } from "./DocxArchive";
import type { PartRelationships } from "./PartRelationships";
import { ensureExtensionTypes } from "./packageParts";
import { isImage, recordsIn } from "./records";

const IMAGE_RELATIONSHIP_TYPE = `${NAMESPACES.r}/image`;

/** The pictures that bring their own data, in document order, without those that are `stored`. */
export const collectNewImages = (
  blocks: readonly BlockContent[],
  isStored: (image: Image) => boolean = () => false,
): Image[] =>
  [...recordsIn(blocks)]
    .filter(isImage)
    .filter((image) => (pictureOf(image) || image.src?.startsWith("data:")) && !isStored(image));

const pictureOf = ({ src = "", picture }: Image) => picture ?? findPicture(src);

type Destination = Readonly<{
  archive: DocxArchive;
  relationships: PartRelationships;
  /** What the package has already. */
  media: ReadonlyMap<string, MediaFile>;
}>;

/**
 * Puts pictures into the package and returns the ids of their relationships. One that cannot be read
 * has none: it must not keep the author from saving his book.
 */
export async function processNewImages(
  images: readonly Image[],
  { archive, relationships, media }: Destination,
): Promise<ReadonlyMap<object, string>> {
  const ids = new Map<object, string>();
  const paths = new Map([...media.values()].map(({ address, path }) => [address, path]));
  const idsBySource = new Map<string, string>();
  const extensions: string[] = [];
  let number = lastImageNumber(archive);
  const newPath = (extension: string) => {
    extensions.push(extension);
    return `word/media/image${++number}.${extension}`;
  };
  /** Answers the path of the picture's file. */
  const store = (image: Image): string | undefined => {
    const { src = "" } = image;
    const known = archive.find(paths.get(src) ?? "");
    if (known) return known;
    const picture = pictureOf(image);
    if (picture) return archive.writePacked(newPath(extensionOf(picture.mimeType)), picture.packed);
    const file = readDataUrl(src);
    return file && archive.write(newPath(file.extension), file.data);
  };
  for (const image of images) {
    const { src = "" } = image;
    const path = idsBySource.has(src) ? undefined : store(image);
    if (path) idsBySource.set(src, relationships.addPart(IMAGE_RELATIONSHIP_TYPE, path));
    const id = idsBySource.get(src);
    if (id) ids.set(image, id);
    await pauseIfDue();
  }
  if (extensions.length > 0) await ensureExtensionTypes(archive, extensions);
  return ids;
}

const lastImageNumber = (archive: DocxArchive) =>
  Math.max(
    0,
    ...archive.names.map((name) => Number(/^word\/media\/image(\d+)\./.exec(name)?.[1] ?? 0)),
  );

/** Undefined, with a warning, for one that can't be read. */
export function readDataUrl(src: string) {
  try {
    return decodeDataUrl(toPlainDataUrl(src));
  } catch (error) {
    console.warn("[docx] A picture could not be read:", src.slice(0, 80), error);
    return undefined;
  }
}

const MIME_TO_EXT = new Map(
  Object.entries({
    "image/png": "png",
    "image/jpeg": "jpeg",
    "image/gif": "gif",
    "image/bmp": "bmp",
    "image/tiff": "tiff",
    "image/webp": "webp",
    "image/svg+xml": "svg",
    "image/x-emf": "emf",
    "image/x-wmf": "wmf",
  }),
);

const extensionOf = (mimeType: string) => MIME_TO_EXT.get(mimeType) ?? "png";

/** Takes the plain form only: a media type and Base64 data in one line. */
export function decodeDataUrl(
  dataUrl: string,
): Readonly<{ data: Uint8Array<ArrayBuffer>; extension: string }> {
  const comma = dataUrl.indexOf(",");
  const mimeType = /^data:([^;\n]+);base64$/.exec(dataUrl.slice(0, Math.max(comma, 0)))?.[1];
  const base64 = dataUrl.slice(comma + 1);
  if (!mimeType || !base64 || base64.includes("\n")) throw new Error("Invalid data URL");
  const characters = atob(base64);
  const data = new Uint8Array(characters.length);
  for (let index = 0; index < data.length; index++) data[index] = characters.charCodeAt(index);
  return { data, extension: extensionOf(mimeType) };
}

/** Browsers and pasted pages write data URLs in other forms too: with parameters, or as text. */
function toPlainDataUrl(dataUrl: string): string {
  const comma = dataUrl.indexOf(",");
  const [mimeType, ...parameters] = dataUrl.slice("data:".length, comma).split(";");
  const isBase64 = parameters.at(-1)?.trim().toLowerCase() === "base64";
  if (isBase64 && parameters.length === 1 && mimeType) return dataUrl;
  const bytes = dataUrl
    .slice(comma + 1)
    .replace(/[^\0-\x7f]+/g, encodeURIComponent)
    .replace(/%([\da-f]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
  return `data:${mimeType || "image/png"};base64,${isBase64 ? bytes.replace(/\s/g, "") : btoa(bytes)}`;
}
