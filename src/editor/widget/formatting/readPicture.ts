/*
 * Turns a file into a packed picture with its size in pixels, or into null when any step fails.
 * The browser decodes it first, which gives the size and rejects what it can't show. The bytes
 * then decide whether the file is packed as it stands or drawn on a canvas and encoded anew, for
 * which the Exif orientation is read straight from the JPEG segments.
 */
import { isMediaMimeType } from "../../../model/read/media";
import { type PackedPicture, packPicture } from "../../../model/read/packedPictures";

interface Picture {
  picture: PackedPicture;
  width: number;
  height: number;
}

/** Null for a file that is no picture. */
export async function readPicture(file: Blob): Promise<Picture | null> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
    const bytes = new DataView(await file.arrayBuffer());
    const isStorable = isMediaMimeType(file.type) && !isTurnedByNote(bytes);
    // Only matters for a redrawn picture: a JPEG stays one, and all else becomes PNG, which keeps
    // transparency.
    const type = bytes.getUint16(0) === JPEG_START ? "image/jpeg" : "image/png";
    const { naturalWidth: width, naturalHeight: height } = image;
    return {
      picture: await packPicture(isStorable ? file : await drawAgain(image, type)),
      width,
      height,
    };
  } catch {
    return null;
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

/**
 * As word processors can show it. They know fewer kinds of pictures than browsers, and don't read how to hold
 * a photo, which cameras only note.
 */
function drawAgain(image: HTMLImageElement, type: string): Promise<Blob> {
  const canvas = new OffscreenCanvas(image.naturalWidth, image.naturalHeight);
  canvas.getContext("2d")?.drawImage(image, 0, 0);
  return canvas.convertToBlob({ type, quality: 0.95 });
}

function isTurnedByNote(file: DataView): boolean {
  try {
    return readTurn(file) !== UPRIGHT;
  } catch {
    return false; // the notes are cut off
  }
}

const UPRIGHT = 1;
const JPEG_START = 0xffd8;
const PICTURE_DATA = 0xffda;
const NOTES = 0xffe1;
const EXIF = 0x45786966;
const LITTLE_ENDIAN = 0x4949;
const TURN = 0x0112;

function readTurn(file: DataView): number {
  if (file.getUint16(0) !== JPEG_START) return UPRIGHT;
  // A segment's length counts its own two bytes but not the marker: with 16 at the marker in 2,
  // the next is at 2 + 2 + 16 = 20. Reading past the end throws, which the caller takes as
  // upright.
  for (let at = 2; file.getUint16(at) !== PICTURE_DATA; at += 2 + file.getUint16(at + 2)) {
    if (file.getUint16(at) !== NOTES || file.getUint32(at + 4) !== EXIF) continue;
    // Marker, length, "Exif" and two zero bytes make 10; the offsets inside count from here.
    const start = at + 10;
    const isLittle = file.getUint16(start) === LITTLE_ENDIAN;
    const list = start + file.getUint32(start + 4, isLittle);
    const end = list + 2 + 12 * file.getUint16(list, isLittle);
    for (let note = list + 2; note < end; note += 12) {
      if (file.getUint16(note, isLittle) === TURN) return file.getUint16(note + 8, isLittle);
    }
  }
  return UPRIGHT;
}
