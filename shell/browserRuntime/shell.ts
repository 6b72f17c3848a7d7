import { spawn } from "node:child_process";
import { once } from "node:events";
import { hasScheme } from "../../scripts/hasScheme.mjs";
import { windowsProgram } from "../windowsProgram";

/** Opens folders and links with the programs that the system has for them. */
export const shell = {
  openPath: open,
  openExternal: open,
};

async function open(target: string): Promise<void> {
  // No command line in between: a link is an argument and nothing else.
  const [program, ...args] = commandToOpen(target, process.platform);
  const opener = spawn(program, args, { stdio: "ignore", detached: true });
  opener.unref();
  await once(opener, "spawn");
}

export function commandToOpen(
  target: string,
  platform: NodeJS.Platform,
): [program: string, ...args: string[]] {
  if (platform === "darwin") return ["open", target];
  if (platform !== "win32") return ["xdg-open", target];
  // The Explorer takes an address with a "?" for the Documents folder.
  return hasScheme(target)
    ? [windowsProgram("System32", "rundll32.exe"), "url.dll,FileProtocolHandler", target]
    : [windowsProgram("explorer.exe"), target];
}
