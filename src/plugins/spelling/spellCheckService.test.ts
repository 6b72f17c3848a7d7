/*
 * Runs the shared service against a fake worker that loads a dictionary but breaks down at the
 * first check, and expects this to end in unmarked words and an unloaded service, not in a
 * rejected promise.
 */
import { expect, test, vi } from "vitest";
import { spellCheckService } from "./spellCheckService";
import type { SpellCheckRequest } from "./spellCheckWorker";

/** Fails at the first word that it is to check. */
class FragileWorker {
  onmessage: (event: { data: unknown }) => void = () => {};
  onerror: (event: { message: string }) => void = () => {};

  postMessage({ type }: SpellCheckRequest): void {
    // The reply comes after postMessage has returned, since a real worker can't answer within the
    // call either.
    queueMicrotask(() => {
      if (type === "init") this.onmessage({ data: { type: "initialized" } });
      else this.onerror({ message: "out of memory" });
    });
  }

  terminate(): void {}
}

test("a worker that fails marks no word, and the next load starts another one", async () => {
  vi.stubGlobal("Worker", FragileWorker);
  for (const channel of ["error", "warn"] as const) vi.spyOn(console, channel).mockReturnValue();
  // The second round asks for the same locale, so load would return early if the failure had not
  // reset isInitialized.
  for (let time = 0; time < 2; time++) {
    await spellCheckService.load("en-US");
    expect(spellCheckService.isLoaded()).toBe(true);
    expect(await spellCheckService.checkBulk(["teh", "cat"])).toEqual([true, true]);
    expect(spellCheckService.isLoaded()).toBe(false);
  }
});
