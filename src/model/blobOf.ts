import { pauseIfDue } from "./pauseIfDue";

/** Bytes. Copied within a frame. */
const STEP = 2 ** 23;

const blobs = new WeakMap<ArrayBuffer, Promise<Blob>>();

/**
 * The same bytes as the browser keeps them beside the page: it can store and send them, or any part of them,
 * without moving them. They are copied there once, in steps. Nobody may change them any more.
 */
export function blobOf(bytes: ArrayBuffer): Promise<Blob> {
  const blob = blobs.get(bytes) ?? copyInSteps(bytes);
  blobs.set(bytes, blob);
  return blob;
}

/** A browser that had no room for a blob, in memory or on the disk, says so only when it is read. */
export async function soundBlobOf(bytes: ArrayBuffer): Promise<Blob> {
  const blob = await blobOf(bytes);
  try {
    await blob.slice(0, 1).arrayBuffer();
    return blob;
  } catch {
    blobs.delete(bytes);
    return blobOf(bytes);
  }
}

async function copyInSteps(bytes: ArrayBuffer): Promise<Blob> {
  const steps: Blob[] = [];
  for (let start = 0; start < bytes.byteLength; start += STEP) {
    const length = Math.min(STEP, bytes.byteLength - start);
    steps.push(new Blob([new Uint8Array(bytes, start, length)]));
    await pauseIfDue();
  }
  return new Blob(steps);
}
