import { spawn, spawnSync } from "node:child_process";
import { resolve } from "node:path";
import { findChromium } from "./chromium.mjs";
import { handOver } from "./handOver.mjs";
import { installPackages } from "./prepare.mjs";
import { findElectron, hasDisplay, NO_WINDOW, privateFolder } from "./runtime.mjs";

const SHELL = "dist-shell";

// npm starts us in this folder, and names the one in which the author is.
const args = process.argv
  .slice(2)
  .map((arg) => (/^[^-].*\.docx$/i.test(arg) ? resolve(process.env.INIT_CWD ?? "", arg) : arg));

// An open Quillet takes our arguments. A build would take away files that it still reads.
if (await handOver(privateFolder, { args, workingDirectory: process.cwd() })) {
  console.log("Quillet is open already.");
} else {
  installPackages();
  await import("./build.mjs");
  runShell();
}

/** In a window of Electron or of the installed browser; where neither opens one, as a page. */
function runShell(wantsWindow = hasDisplay() && !args.includes("--no-open")) {
  const electron = wantsWindow ? (findElectron() ?? fetchElectron()) : undefined;
  const [program, ...options] = shellCommand(electron);
  if (!wantsWindow || !(electron || findChromium())) options.push("--serve-page");

  const shell = spawn(program, options, { stdio: "inherit" });
  shell.on("exit", (code) => {
    if (code === NO_WINDOW) runShell(false);
    else process.exit(code ?? 1);
  });
  // The shell ends when the author's last words are stored, and we with it. Ctrl+C reaches it too.
  process.on("SIGINT", () => {});
  for (const signal of ["SIGTERM", "SIGHUP"]) process.on(signal, () => shell.kill(signal));
}

function shellCommand(electron) {
  // Electron's browser refuses its sandbox to root.
  const sandbox = electron && process.getuid?.() === 0 ? ["--no-sandbox"] : [];
  return [electron ?? process.execPath, SHELL, ...sandbox, ...args];
}

/** Only where no browser is installed that could show the window. */
function fetchElectron() {
  if (findChromium()) return undefined;
  spawnSync(process.execPath, ["node_modules/electron/install.js"], { stdio: "inherit" });
  return findElectron();
}
