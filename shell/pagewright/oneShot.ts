/*
 * Writes the request to a file in a new temporary folder, runs the engine program on it within
 * limits of time and output, and parses what it prints. The folder goes before the parsing,
 * whether the run succeeded or not.
 */
import { execFile } from "node:child_process";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { findPagewrightExecutable } from "./engineFiles";

const TIMEOUT_MS = 5000;
const MAX_OUTPUT_BYTES = 16 * 1024 * 1024;

/** Runs the page engine once for one request. */
export async function runPagewrightBridge(request: unknown): Promise<unknown> {
  const executable = findPagewrightExecutable();
  if (!executable) throw new Error("Pagewright executable not found.");

  const folder = await mkdtemp(join(tmpdir(), "pagewright-"));
  let output: string;
  try {
    const input = join(folder, "request.json");
    await writeFile(input, JSON.stringify(request));
    output = await run(executable, ["bridge", "--input", input]);
  } finally {
    // An error thrown here would take the place of the run's own result or error, so a failed
    // removal is ignored.
    await rm(folder, { recursive: true, force: true }).catch(() => {});
  }

  try {
    return JSON.parse(output);
  } catch (error) {
    throw new Error(`Pagewright returned invalid JSON: ${(error as Error).message}`);
  }
}

function run(executable: string, args: string[]): Promise<string> {
  const options = {
    windowsHide: true,
    timeout: TIMEOUT_MS,
    killSignal: "SIGKILL",
    maxBuffer: MAX_OUTPUT_BYTES,
  } as const;
  return new Promise((resolve, reject) => {
    execFile(executable, args, options, (error, stdout, stderr) => {
      // An engine that fails without a word on stderr is reported with the message of `execFile`.
      if (error) reject(new Error(stderr.trim() || error.message));
      else resolve(stdout);
    });
  });
}
