declare module "pako" {
  /** Throws for damaged data. */
  export function inflateRaw(data: Uint8Array): Uint8Array<ArrayBuffer>;
}
