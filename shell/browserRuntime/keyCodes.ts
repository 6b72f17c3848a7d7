import type { KeyboardInputEvent } from "electron";

const MODIFIER_BITS = new Map([
  ["alt", 1],
  ["control", 2],
  ["meta", 4],
  ["shift", 8],
]);

/** A key press in the words of the debugging protocol. It knows the letters, which is all we press. */
export function describeKey({ type, keyCode, modifiers = [] }: KeyboardInputEvent) {
  const bits = modifiers.map((name) => MODIFIER_BITS.get(name) ?? 0);
  return {
    type: type === "keyUp" ? ("keyUp" as const) : ("rawKeyDown" as const),
    modifiers: bits.reduce((sum, bit) => sum + bit, 0),
    key: modifiers.includes("shift") ? keyCode.toUpperCase() : keyCode.toLowerCase(),
    code: `Key${keyCode.toUpperCase()}`,
    windowsVirtualKeyCode: keyCode.toUpperCase().charCodeAt(0),
  };
}
