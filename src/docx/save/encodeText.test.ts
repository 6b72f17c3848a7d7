/*
 * Checks that chunked encoding loses no characters.
 */
import { expect, test } from "vitest";
import { encodeText } from "./encodeText";

test("a long text keeps every character, wherever it is cut", async () => {
  // The "b" starts pairs at odd indices, so an even cut would split one.
  const pieces = ["a", `b${"\u{1f469}".repeat(300_000)}`, "", "é"];
  expect(await new Blob(await encodeText(pieces)).text()).toBe(pieces.join(""));
});
