/*
 * Checks that the page keeps the token encrypted, or in memory alone where it can't encrypt.
 */
import { afterEach, expect, test, vi } from "vitest";
import { clearStoredToken, getStoredToken, setStoredToken } from "./tokenStore";

const KEY = "quillet.authToken";

afterEach(async () => {
  vi.unstubAllGlobals();
  await clearStoredToken();
});

test("the page keeps the token, but not so that it can be read", async () => {
  await setStoredToken("secret");
  expect(localStorage.getItem(KEY)).not.toContain("secret");
  expect(await getStoredToken()).toBe("secret");
  await clearStoredToken();
  expect(await getStoredToken()).toBeNull();
});

test("a token stored as it is gets replaced", async () => {
  // Has no mark of a sealed text, so reading it also seals it.
  localStorage.setItem(KEY, "secret");
  expect(await getStoredToken()).toBe("secret");
  expect(localStorage.getItem(KEY)).not.toContain("secret");
  expect(await getStoredToken()).toBe("secret");
});

test("a page that can't encrypt stores nothing", async () => {
  await setStoredToken("earlier");
  // Makes sealing fail: the earlier token is removed and the new one stays in memory.
  vi.stubGlobal("crypto", {});
  await setStoredToken("secret");
  expect(localStorage.getItem(KEY)).toBeNull();
  expect(await getStoredToken()).toBe("secret");
});

test("a sign-out that overtakes the sign-in holds", async () => {
  // Clearing raises the change counter while the token is still being sealed, so the late result
  // is dropped.
  await Promise.all([setStoredToken("secret"), clearStoredToken()]);
  expect(await getStoredToken()).toBeNull();
});
