/*
 * Checks both functions together as a caller would use them: an address is normalized only once it
 * counts as valid, and null stands for a refused one.
 */
import { expect, test } from "vitest";
import { isValidUrl, normalizeUrl } from "./linkAddress";

test.each([
  [" example.org/a ", "https://example.org/a"],
  ["HTTPS://Example.com", "HTTPS://Example.com"],
  ["localhost", "https://localhost"],
  ["mailto:a", "mailto:a"],
  ["tel:1234", "tel:1234"],
  ["ftp://a", "ftp://a"],
  ["mailto:", null],
  ["tel:123", null],
  ["ftp://", null],
  ["two words", null],
  ["javascript:alert(1)", null],
  ["  ", null],
])("%s leads to %s", (url, address) => {
  expect(isValidUrl(url) ? normalizeUrl(url) : null).toBe(address);
});
