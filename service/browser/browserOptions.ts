/** What each browser of ours is started with: it heeds its pipe, and does nothing of its own accord. */
export const browserOptions = (profileFolder: string): string[] => [
  `--user-data-dir=${profileFolder}`,
  "--remote-debugging-pipe",
  // Edge would start itself anew, without the pipe.
  "--edge-skip-compat-layer-relaunch",
  "--do-not-de-elevate",
  "--no-first-run",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-sync",
  // Chromium refuses its sandbox to root, and "--test-type" spares root a warning about it.
  ...(process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []),
];
