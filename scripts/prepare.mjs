import { execSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { findChromium } from "./chromium.mjs";

// This runs before anything is installed: it may use nothing but Node itself.

/** Installs the packages that the lock file names, unless they are all there. */
export function installPackages() {
  const folder = process.cwd();
  // The build tool would read the name up to there, as in an address.
  if (/[#?]/.test(folder)) {
    console.log(`Quillet can’t be built in ${folder}: please rename what has a “#” or “?” in it.`);
    process.exit(1);
  }
  const installed = readPackages("node_modules/.package-lock.json");
  const missing = Object.entries(readPackages("package-lock.json")).some(
    ([path, { version, optional }]) => path && !optional && installed[path]?.version !== version,
  );
  if (missing) run("npm ci");
}

/** Installs a Chromium for the tests, unless there is one: the system's where we may, else the test tool's own. */
export async function installChromium() {
  if (findChromium()) return;
  const { chromium } = await import("playwright");
  const ownProgram = chromium.executablePath();
  if (!existsSync(ownProgram)) {
    installFromSystem();
    if (findChromium()) return;
    run("npx playwright install chromium");
  }
  // The program under test looks for it as well.
  process.env.CHROMIUM_PATH = ownProgram;
}

function installFromSystem() {
  if (process.getuid?.() !== 0 || !existsSync("/usr/bin/apt-get")) return;
  try {
    run("apt-get update && apt-get install --yes --no-install-recommends chromium");
  } catch {
    console.log("The system has no package of Chromium.");
  }
}

function readPackages(lockFile) {
  return existsSync(lockFile) ? JSON.parse(readFileSync(lockFile, "utf8")).packages : {};
}

function run(command) {
  execSync(command, { stdio: ["ignore", "inherit", "inherit"] });
}
