import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { downloadArtifact } from "@electron/get";
import { findElectron } from "./runtime.mjs";

const SILENCE_MS = 5000;
const DOWNLOAD_MS = 120_000;

/**
 * Electron's program, or undefined when it can't be had. In a hurry it is given up when the network
 * is silent or slow, since the author waits for the window.
 */
export async function fetchElectron({ isHurried }) {
  process.stdout.write("Fetching Electron for Quillet’s window … ");
  try {
    await downloadArtifact({
      version: readPackage("package.json").version,
      artifactName: "electron",
      checksums: readPackage("checksums.json"),
      downloadOptions: isHurried ? giveUpEarly() : {},
    });
    // This takes the file that has just been stored, and unpacks it.
    execFileSync(process.execPath, ["node_modules/electron/install.js"], { stdio: "ignore" });
    console.log("done.");
  } catch {
    console.log("it can’t be had here.");
  }
  return findElectron();
}

function giveUpEarly() {
  const begun = Date.now();
  const downloading = new AbortController();
  const silence = setTimeout(() => downloading.abort(), SILENCE_MS).unref();
  return {
    signal: downloading.signal,
    getProgressCallback({ percent }) {
      silence.refresh();
      const passed = Date.now() - begun;
      // The first seconds don't tell yet how fast it is.
      if (passed > SILENCE_MS && passed > DOWNLOAD_MS * percent) downloading.abort();
    },
  };
}

const readPackage = (file) => JSON.parse(readFileSync(`node_modules/electron/${file}`, "utf8"));
