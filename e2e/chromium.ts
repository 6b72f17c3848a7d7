import type { LaunchOptions } from "playwright";
import { findChromium } from "../scripts/chromium.mjs";

/** How every test starts Chromium: without a screen, and without calls of its own to the network. */
export const chromiumLaunch: LaunchOptions = {
  executablePath: findChromium(),
  args: [
    "--disable-gpu",
    "--disable-quic",
    "--no-first-run",
    "--disable-background-networking",
    "--disable-component-update",
    "--disable-sync",
  ],
};
