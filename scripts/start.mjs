import { spawn } from "node:child_process";
import { resolve } from "node:path";
import { findChromium } from "./chromium.mjs";
import { handOver } from "./handOver.mjs";
import { hasScheme } from "./hasScheme.mjs";
import { installPackages } from "./prepare.mjs";
import {
  findElectron,
  hasDisplay,
  noteElectronWindow,
  privateFolder,
  usedWindow,
} from "./runtime.mjs";

// npm starts us in this folder, and names the one in which the author is.
const args = process.argv
  .slice(2)
  .map((arg) =>
    /^[^-].*\.docx$/i.test(arg) && !hasScheme(arg) ? resolve(process.env.INIT_CWD ?? "", arg) : arg,
  );

// An open Quillet takes our arguments. A build would take away files that it still reads.
if (await handOver(privateFolder, { args, workingDirectory: process.cwd() })) {
  console.log("Quillet is open already.");
} else {
  installPackages();
  await import("./build.mjs");
  if (hasDisplay() && !args.includes("--no-open")) await openWindow();
  await runShell(process.execPath, ["--serve-page"]);
}

/** Of Electron, else of the installed browser. Comes back when neither opens one. */
async function openWindow() {
  const chromium = findChromium();
  // Unsent words lie in the profile of the window that was used.
  const used = usedWindow();
  if (!(used === "browser" && chromium)) {
    const electron = findElectron() ?? (await getElectron(used === "electron"));
    // Electron's browser refuses its sandbox to root.
    const options = process.getuid?.() === 0 ? ["--no-sandbox"] : [];
    if (electron) {
      await runShell(electron, options, noteElectronWindow);
      console.log("Electron opens no window on this machine.");
    }
  }
  if (chromium) await runShell(process.execPath, []);
}

async function getElectron(isNeeded) {
  const { fetchElectron } = await import("./fetchElectron.mjs");
  const electron = await fetchElectron({ isHurried: !isNeeded });
  if (electron || !isNeeded) return electron;
  console.log(
    "Quillet’s window needs Electron, in which words may lie that were not sent yet. Please try again later; `npm start -- --no-open` gives the address of a page for the time being.",
  );
  process.exit(1);
}

/** We end with the shell. Comes back only when that has failed before its window was open. */
function runShell(program, options, onWindow = () => {}) {
  const shell = spawn(program, ["dist-shell", ...options, ...args], {
    stdio: ["inherit", "inherit", "inherit", "ipc"],
  });
  let isLast = options.includes("--serve-page");
  shell.on("message", () => {
    isLast = true;
    onWindow();
  });
  // The shell ends when the author's last words are stored. Ctrl+C reaches it too.
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"])
    process.on(signal, () => {
      isLast = true;
      if (signal !== "SIGINT") shell.kill(signal);
    });
  return new Promise((goOn) => {
    shell.on("exit", (code) => {
      if (isLast || code === 0) process.exit(code ?? 1);
      goOn();
    });
  });
}
