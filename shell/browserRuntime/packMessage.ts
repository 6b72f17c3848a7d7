// What shell and page send each other is JSON. Bytes travel on faster ways beside it: the message
// only says where they wait.

/** `keep` puts bytes where the other side finds them, and answers the place. */
export function packMessage(message: unknown, keep: (bytes: Uint8Array) => string): string {
  const places: string[] = [];
  // The places come last, when all of them are known.
  return JSON.stringify({ message, places }, (_key, value) => {
    const bytes = value instanceof ArrayBuffer ? new Uint8Array(value) : value;
    if (!(bytes instanceof Uint8Array)) return value;
    return { $bytes: places.push(keep(bytes)) - 1 };
  });
}

/** `fetchBytes` brings those that wait at a place. */
export async function unpackMessage(
  text: string,
  fetchBytes: (place: string) => Promise<Uint8Array>,
): Promise<unknown> {
  const { message, places } = JSON.parse(text);
  if (places.length === 0) return message;
  const all = await Promise.all(places.map(fetchBytes));
  const insert = (_key: string, value: { $bytes?: number } | null) =>
    value?.$bytes === undefined ? value : all[value.$bytes];
  return JSON.parse(text, insert).message;
}
