/*
 * Checks on two platforms how shortcuts are written and which keys count as the browser's. The
 * module is imported afresh after `navigator` is stubbed, since its platform constants are fixed
 * on loading.
 */
import { expect, onTestFinished, test, vi } from "vitest";

test.each([
  ["Win32", "Ctrl+Shift+S, Ctrl++, Ctrl+-, F11", "c с"],
  ["MacIntel", "⇧⌘S, ⌘+, ⌘-, F11", "c с h m `"],
])(
  "on %s, the menu names its keys and leaves alone those of text and system",
  async (platform, named, left) => {
    vi.stubGlobal("navigator", { platform });
    onTestFinished(() => void vi.unstubAllGlobals());
    vi.resetModules();
    const { isBrowserKey, showKeys } = await import("./menuKeys");
    const items = ["CommandOrControl+Shift+S", "CommandOrControl+=", "CommandOrControl+-", "F11"];
    expect(items.map(showKeys).join(", ")).toBe(named);

    const isMac = platform === "MacIntel";
    // One of the two look-alike letters is Cyrillic; it reports KeyC and has to be left alone like
    // the Latin one.
    const press = (key: string) =>
      ({ key, code: key === "с" && "KeyC", ctrlKey: !isMac, metaKey: isMac }) as KeyboardEvent;
    const keys = ["c", "с", "h", "m", "`", "r", ","];
    expect(keys.filter((key) => !isBrowserKey(press(key))).join(" ")).toBe(left);
  },
);
