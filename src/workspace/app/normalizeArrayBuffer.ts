/** The bytes of a file, and no others, from whatever the shell's messages make of them. */
export function normalizeArrayBuffer(input: unknown): ArrayBuffer {
  if (input instanceof ArrayBuffer) return input;
  if (ArrayBuffer.isView(input)) {
    const { buffer, byteOffset, byteLength } = input;
    return new Uint8Array(buffer, byteOffset, byteLength).slice().buffer;
  }
  if (typeof input === "object" && input !== null && "buffer" in input) {
    return normalizeArrayBuffer(input.buffer);
  }
  throw new Error("Invalid DOCX buffer received from file loader.");
}
