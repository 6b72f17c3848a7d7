import { join } from "node:path";
import { type RunningService, startService } from "../service/main";
import { PAGE_ORIGIN } from "./pageAddress";
import { printInWindow } from "./printInWindow";

const STOP_WITHIN_MS = 3000;

let running: RunningService | null = null;

/** The address of the manuscript service, or null when the page uses another one. */
export async function startLocalService(userDataFolder: string): Promise<string | null> {
  if (import.meta.env.VITE_API_BASE_URL) return null;
  try {
    running = await startService({
      folder: join(userDataFolder, "service"),
      port: 0,
      origins: [PAGE_ORIGIN],
      ...(process.versions.electron && { printWithoutBrowser: printInWindow }),
    });
    return running.url;
  } catch (error) {
    console.error("The manuscript service does not start:", error);
    return null;
  }
}

/** Lets the service finish what it was asked for; answers at once when there is none. */
export async function stopLocalService(): Promise<void> {
  const service = running;
  running = null;
  await Promise.race([service?.stop(), new Promise((done) => setTimeout(done, STOP_WITHIN_MS))]);
}
