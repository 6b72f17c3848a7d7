/*
 * Sends one message through packing and unpacking, with a map holding the bytes in between.
 */
import { expect, test } from "vitest";
import { packMessage, unpackMessage } from "./packMessage";

test("a message arrives as it was, with exactly its own bytes", async () => {
  const waiting = new Map<string, Uint8Array>();
  // The nines lie outside the view and must not travel with it.
  const pool = new Uint8Array([9, 9, 1, 2, 9]);
  const message = {
    args: [pool.subarray(2, 4), "text", null, { buffer: new Uint8Array([3]).buffer }],
  };

  const text = packMessage(message, (bytes) => {
    const place = `place ${waiting.size}`;
    waiting.set(place, bytes.slice());
    return place;
  });
  const arrived = await unpackMessage(
    text,
    async (place) => waiting.get(place) ?? new Uint8Array(),
  );

  // The ArrayBuffer comes back as a Uint8Array.
  expect(arrived).toEqual({
    args: [new Uint8Array([1, 2]), "text", null, { buffer: new Uint8Array([3]) }],
  });
});
