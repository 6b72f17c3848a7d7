/*
 * Checks how key events are matched to shortcuts and how shortcuts are worded, first as they are
 * away from a Mac, then with the module loaded again under a Mac platform.
 */
import { expect, test, vi } from "vitest";
import { describeShortcut, isShortcut } from "./shortcuts";

/**
 * The key is given as the browser would report it, with Shift and Caps Lock already applied.
 */
const press = (key: string, ...held: ("ctrl" | "meta" | "alt" | "shift")[]) => ({
  key,
  ctrlKey: held.includes("ctrl"),
  metaKey: held.includes("meta"),
  altKey: held.includes("alt"),
  shiftKey: held.includes("shift"),
});

test.each([
  ["a letter with Ctrl", press("b", "ctrl"), "Mod-b", true],
  ["with Caps Lock on", press("B", "ctrl"), "Mod-b", true],
  ["with Shift held as well", press("B", "ctrl", "shift"), "Mod-b", false],
  ["with Shift held while Caps Lock is on", press("a", "ctrl", "shift"), "Mod-a", false],
  [
    "a letter that wants Shift, with Caps Lock on",
    press("a", "ctrl", "shift"),
    "Mod-Shift-a",
    true,
  ],
  ["the upper character of a key", press("+", "ctrl", "shift"), "Mod-Shift-=", false],
  ["a letter of another alphabet", { ...press("д", "ctrl"), code: "KeyL" }, "Mod-l", true],
  ["a letter at another place", { ...press("a", "ctrl"), code: "KeyQ" }, "Mod-a", true],
  ["with the system's key", press("e", "meta"), "Mod-e", false],
  ["without Ctrl", press("b"), "Mod-b", false],
])("%s", (_what, keys, shortcut, isMeant) => expect(isShortcut(keys, shortcut)).toBe(isMeant));

test("on a Mac, Cmd takes the place of Ctrl, in what is pressed and in what is read", async () => {
  expect(["Mod-Shift-=", "Alt-F10"].map(describeShortcut)).toEqual(["Ctrl+Shift+=", "Alt+F10"]);
  vi.stubGlobal("navigator", { platform: "MacIntel" });
  // IS_MAC is worked out once when the module loads, so the platform is stubbed first and the
  // module then loaded afresh.
  vi.resetModules();
  const mac = await import("./shortcuts");
  expect(
    [press("b", "meta"), press("b", "ctrl")].map((keys) => mac.isShortcut(keys, "Mod-b")),
  ).toEqual([true, false]);
  // The signs come in the order of MAC_NAMES, not as written: "Mod-Alt-f" puts ⌥ before ⌘.
  expect(["Mod-b", "Mod-Alt-f", "Mod-Shift-s"].map(mac.describeShortcut)).toEqual([
    "⌘B",
    "⌥⌘F",
    "⇧⌘S",
  ]);
  vi.unstubAllGlobals();
});
