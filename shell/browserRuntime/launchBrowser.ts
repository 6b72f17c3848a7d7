import { type ChildProcess, spawn } from "node:child_process";
import { existsSync, mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { Readable, Writable } from "node:stream";
import { findChromium } from "../../scripts/chromium.mjs";
import { BrowserConnection } from "../../service/browser/BrowserConnection";
import { browserOptions } from "../../service/browser/browserOptions";

export interface LaunchOptions {
  address: string;
  profileFolder: string;
  width: number;
  height: number;
}

/** Starts the installed browser with one window that has no address bar and no tabs. */
export function launchBrowser({ address, profileFolder, width, height }: LaunchOptions): {
  process: ChildProcess;
  connection: BrowserConnection;
} {
  const program = findChromium();
  if (!program) throw new Error("There is no Chromium, Chrome or Edge on this machine.");
  prepareProfile(profileFolder);
  const browser = spawn(
    program,
    [
      ...browserOptions(profileFolder),
      `--app=${address}`,
      `--window-size=${width},${height}`,
      "--no-default-browser-check",
      "--disable-features=Translate",
      "--password-store=basic",
      "--hide-crash-restore-bubble",
      // Only tests open a port, or do without a screen.
      ...process.argv.filter((argument) => /^--(remote-debugging-port|headless)=/.test(argument)),
    ],
    {
      stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"],
      // In a group of its own: Ctrl+C in the terminal must not end it before its words are saved.
      detached: process.platform !== "win32",
    },
  );
  const [, , , toBrowser, fromBrowser] = browser.stdio;
  return {
    process: browser,
    connection: new BrowserConnection(toBrowser as Writable, fromBrowser as Readable),
  };
}

/** The session token keeps the author signed in: the browser needn't offer to keep the password. */
function prepareProfile(folder: string): void {
  const file = join(folder, "Default", "Preferences");
  if (existsSync(file)) return;
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify({ credentials_enable_service: false }));
}
