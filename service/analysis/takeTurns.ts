import { pauseIfDue } from "../../src/model/pauseIfDue";

/**
 * Called often during long work: lets the service answer other requests in between, and throws when
 * the work is no longer wanted.
 */
export type TakeTurns = () => Promise<void> | undefined;

export const turnsUntil =
  (signal: AbortSignal): TakeTurns =>
  () => {
    signal.throwIfAborted();
    return pauseIfDue();
  };
