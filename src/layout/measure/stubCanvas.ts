import { vi } from "vitest";

/** For tests without a browser: every character is 10 pixels wide, in every font. */
export function stubCanvas(): void {
  const context = { measureText: (text: string) => ({ width: text.length * 10 }) };
  vi.stubGlobal("document", { createElement: () => ({ getContext: () => context }) });
}
