/*
 * Counts oscillator starts, one per audible click, under a mocked clock.
 */
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { playTypewriterClack } from "./playTypewriterClack";

test("keys that are hit almost at once click once", async () => {
  await userEvent.click(document.body); // until then the browser keeps silent
  const knocks = vi.spyOn(OscillatorNode.prototype, "start");
  const now = vi.spyOn(performance, "now");
  // 1025 falls within 30 ms of 1000 and is silent; 1031 is measured from 1000 too, so it sounds.
  for (const time of [1000, 1025, 1031]) {
    now.mockReturnValue(time);
    playTypewriterClack();
  }
  now.mockRestore();
  await expect.poll(() => knocks.mock.calls.length).toBe(2);
});
