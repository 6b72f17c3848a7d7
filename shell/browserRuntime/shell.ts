import { spawn } from "node:child_process";
import { once } from "node:events";

const OPENERS: Partial<Record<NodeJS.Platform, string>> = { darwin: "open", win32: "explorer.exe" };

/** Opens folders and links with the programs that the system has for them. */
export const shell = {
  openPath: open,
  openExternal: open,
};

async function open(target: string): Promise<void> {
  // No command line in between: a link is an argument and nothing else.
  const opener = spawn(OPENERS[process.platform] ?? "xdg-open", [target], {
    stdio: "ignore",
    detached: true,
  });
  opener.unref();
  await once(opener, "spawn");
}
