/*
 * Lets helpHangingPage watch a fake page for a minute of fake time and compares the drastic steps
 * it takes, a reload or a crash, with the expected ones. One promise stands for the page's answer
 * to every question, so a page that has answered once goes on answering.
 */
import type { BrowserWindow, MessageBoxOptions } from "electron";
import { afterEach, expect, test, vi } from "vitest";
import { helpHangingPage } from "./helpHangingPage";

const { author } = vi.hoisted(() => ({ author: { choice: 0 } }));
vi.mock("electron", () => ({
  dialog: {
    showMessageBox: (_window: unknown, { cancelId, signal }: MessageBoxOptions) =>
      new Promise((resolve) => {
        // The author takes three seconds to choose. A page that answers after 21 s does so one
        // second into the question, and the abort settles it as Wait before the choice to reload
        // arrives at 23 s.
        setTimeout(() => resolve({ response: author.choice }), 3000);
        signal?.addEventListener("abort", () => resolve({ response: cancelId }));
      }),
  },
}));

afterEach(() => void vi.useRealTimers());

const [RELOAD, WAIT] = [0, 1];

test.each([
  ["works for some seconds", 15, RELOAD, []],
  ["answers while the author is being asked", 21, RELOAD, []],
  ["works on while the author waits", 300, WAIT, []],
  ["hangs until it is stopped", Infinity, RELOAD, ["reload"]],
  ["can't be stopped", null, RELOAD, ["reload", "crash"]],
])("a page that %s", async (_what, answersAfterS: number | null, choice, expected) => {
  vi.useFakeTimers();
  author.choice = choice;
  const acts: string[] = [];
  let goOn = () => {};
  const answers = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  // Neither Infinity nor null sets a timer. They differ below: ending the script frees the first
  // page and not the second.
  if (Number.isFinite(answersAfterS)) setTimeout(goOn, answersAfterS! * 1000);
  const sendCommand = async (method: string) => {
    if (method === "Runtime.evaluate") return answers;
    if (answersAfterS !== null) goOn();
  };
  const window = {
    // The first step counts as the end of the window, which stops the endless loop.
    isDestroyed: () => acts.length > 0,
    isFocused: () => true,
    webContents: {
      debugger: { attach() {}, sendCommand },
      forcefullyCrashRenderer: () => acts.push("crash"),
    },
  };
  helpHangingPage(window as unknown as BrowserWindow, () => acts.push("reload"));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(acts).toEqual(expected);
});
