/*
 * Runs the three stores against real files in a fresh temporary folder, with only Electron's
 * keychain replaced. Each test writes or damages a file by hand, calls a store, and then looks at
 * both the answer and what lies on the disk. The switch encryption.available decides which way a
 * token is encrypted and read, and it can be turned between the two to play a keychain that comes
 * or goes.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appSettingsStore } from "./appSettingsStore";
import { authStore } from "./authStore";
import { fixStorePaths } from "./storePaths";
import { usageStore } from "./usageStore";

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs this object.
 */
const encryption = vi.hoisted(() => ({ available: true }));
vi.mock("electron", () => ({
  safeStorage: {
    isEncryptionAvailable: () => encryption.available,
    // Turned round, "lamp" becomes "pmal dekcol": the text can't be found in the file, and the
    // missing prefix gives away bytes that were never encrypted here.
    encryptString: (text: string) => Buffer.from(`locked ${text}`).reverse(),
    decryptString: (bytes: Buffer) => {
      // Copied first, since reverse works in place and would change the caller's buffer.
      const text = Buffer.from(bytes).reverse().toString();
      if (!text.startsWith("locked ")) throw new Error("Not encrypted here");
      return text.slice("locked ".length);
    },
  },
}));

let folder: string;
const fileOf = (name: string) => join(folder, name);
const contentOf = (name: string) => readFileSync(fileOf(name), "utf8");

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "quillet-stores-"));
  // The stores look up their paths at each call, so a new folder here is enough to separate the
  // tests.
  fixStorePaths(folder);
  encryption.available = true;
});
afterEach(() => {
  // A token whose writing failed is held in the module, where deleting the folder would not reach
  // it.
  authStore.clearToken();
  rmSync(folder, { recursive: true });
});

const defaults = {
  loggingEnabled: false,
  logsFolder: null,
  language: "en-US",
  spellCheckPaused: false,
  savePaths: {},
};

test.each([
  ["no file", null, {}],
  ["a file that is not JSON", '{"language": "en-', {}],
  ["no object", "null", {}],
  ["nulls", '{"loggingEnabled": null, "savePaths": null}', {}],
  ["paths that are a text", '{"savePaths": "book.docx"}', {}],
  [
    "other values",
    '{"language": "fr", "logsFolder": "/logs"}',
    { language: "fr", logsFolder: "/logs" },
  ],
])("settings from %s are whole, also after the next change", (_case, stored, expected) => {
  if (stored !== null) writeFileSync(fileOf("appSettings.json"), stored);
  expect(appSettingsStore.getSettings()).toEqual({ ...defaults, ...expected });
  // Reading the settings must not create the file.
  expect(existsSync(fileOf("appSettings.json"))).toBe(stored !== null);

  // A 1 instead of true shows that the store converts what it gets.
  appSettingsStore.setSpellCheckPaused(1);
  const changed = { ...defaults, ...expected, spellCheckPaused: true };
  // Compared as text, so the order of the fields counts: defaults must list them as getSettings
  // does.
  expect(contentOf("appSettings.json")).toBe(JSON.stringify(changed, null, 2));
});

test("a save path is remembered for its own document only", () => {
  appSettingsStore.setSavePath("book", "/books/a.docx");
  // This key must become an entry of its own and not set the object's prototype. In the same way
  // "constructor", which every plain object inherits, must not pass for a saved path.
  appSettingsStore.setSavePath("__proto__", "/books/b.docx");
  expect(["book", "__proto__", "constructor", "other"].map(appSettingsStore.getSavePath)).toEqual([
    "/books/a.docx",
    "/books/b.docx",
    null,
    null,
  ]);
});

test("the last 500 sign-ins are kept, the newest first", () => {
  // An object in place of the list counts as no sign-ins.
  writeFileSync(fileOf("usage.json"), '{"logins": {}}');
  expect(usageStore.getLogins()).toEqual([]);

  const earlier = Array.from({ length: 500 }, (_, index) => ({ timestamp: index, email: "" }));
  writeFileSync(fileOf("usage.json"), JSON.stringify({ logins: earlier }));
  const logins = usageStore.recordLogin("ada@example.org");
  // The place in the list decides, not the time: the new event goes to the front and the last of
  // the 500, with timestamp 499, drops out.
  expect(logins).toEqual([
    { timestamp: expect.any(Number), email: "ada@example.org" },
    ...earlier.slice(0, 499),
  ]);
  expect(contentOf("usage.json")).toBe(JSON.stringify({ logins }, null, 2));
});

test.each([
  ["with a keychain", true, true],
  ["without one", false, false],
  ["before the keychain came", false, true],
])("a token stored %s is encrypted, and there at the next start", (_case, before, after) => {
  expect(authStore.getToken()).toBeNull();
  encryption.available = before;
  authStore.setToken("lamp");
  expect(contentOf("auth.bin")).not.toContain("lamp");

  encryption.available = after;
  // The key file is tried first, so a token from before the keychain is still read once there is
  // one. The keychain's own token fails that attempt and goes to safeStorage.
  expect(authStore.getToken()).toBe("lamp");
  authStore.clearToken();
  expect(authStore.getToken()).toBeNull();
});

test("a token file of an earlier time is read, unless it can't be decrypted", () => {
  writeFileSync(fileOf("auth.bin"), "plain");
  // With a keychain the plain text is handed to decryptString, which throws, and getToken makes
  // null of it.
  expect(authStore.getToken()).toBeNull();
  encryption.available = false;
  expect(authStore.getToken()).toBe("plain");
  // From the tenth byte on, each is 200, which in UTF-8 must be followed by a continuation byte.
  // The strict decoder therefore throws instead of answering a garbled token.
  writeFileSync(fileOf("auth.bin"), Buffer.from("locked by a keychain that is gone").fill(200, 9));
  expect(authStore.getToken()).toBeNull();
});
