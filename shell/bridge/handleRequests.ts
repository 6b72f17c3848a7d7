/*
 * Registers a handler for each given name and wraps its result or its failure in an `Answer`,
 * which `request` on the page's side unwraps again.
 */
import { ipcMain } from "electron";
import type { DesktopBridge } from "../../src/services/desktopBridge";
import type { Answer, RequestName } from "./messages";

/**
 * The page sees a promise in any case, so the shell's function may also answer directly.
 */
type Handler<Operation> = Operation extends (...args: infer Args) => Promise<infer Result>
  ? (...args: Args) => Result | Promise<Result>
  : never;

type Handlers = { [Name in RequestName]: Handler<DesktopBridge[Name]> };

/** Serves the page's requests with the functions that bear their names. */
export function handleRequests(handlers: Partial<Handlers>): void {
  for (const [name, handler] of Object.entries(handlers)) {
    const run = handler as (...args: unknown[]) => unknown;
    ipcMain.handle(name, async (_event, ...args): Promise<Answer> => {
      try {
        // Without `await` here a rejected promise would slip past the `catch`.
        return { value: await run(...args) };
      } catch (error) {
        return { error: error instanceof Error ? error.message : String(error) };
      }
    });
  }
}
