/*
 * Tries the three ways to the engine: a single run, the long-lived sidecar and the addon. For the
 * first two, a script plays the engine and does what the fields of each request tell it. Every
 * test has its own temporary folder, to which the engine search is pointed before anything is
 * installed there. The sidecar lives in module state that outlasts a test, so the clean-up stops
 * it each time.
 */
import { chmodSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { findPagewrightExecutable, fixPagewrightFolders } from "./engineFiles";
import { runPagewrightAddon } from "./inProcess";
import { runPagewrightBridge } from "./oneShot";
import { runPagewrightSidecar, stopPagewrightSidecar } from "./sidecar";

/** An engine that does what the request says. */
const ENGINE = `#!${process.execPath}
const { readFileSync } = require("node:fs");
const { setTimeout: pause } = require("node:timers/promises");
const [mode, , input] = process.argv.slice(2);

if (mode === "bridge") {
  const { out, err, exit } = JSON.parse(readFileSync(input, "utf8"));
  process.stdout.write(out ?? "");
  process.stderr.write(err ?? "");
  process.exitCode = exit;
}

const waiting = [];
async function answer({ id, later, raw, exit, kill, ...fields }) {
  if (exit) process.exit(exit);
  if (kill) process.kill(process.pid, kill);
  if (later) return waiting.push({ id, ...fields });
  if (raw) return process.stdout.write(raw);
  for (const reply of [{ id, ...fields }, ...waiting.splice(0)]) {
    const line = Buffer.from(JSON.stringify(reply) + "\\r\\n");
    const cut = line.indexOf("ë") + 1; // between the two bytes of the letter
    process.stdout.write(line.subarray(0, cut));
    await pause(20);
    process.stdout.write(line.subarray(cut));
  }
}
if (mode === "sidecar") {
  require("node:readline")
    .createInterface({ input: process.stdin })
    .on("line", (line) => answer(JSON.parse(line)));
}
`;

let folder: string;

function install(path: string, content: string): string {
  const file = join(folder, path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
  // The script is started directly through its `#!` line, which needs the executable bit.
  chmodSync(file, 0o755);
  return file;
}

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "quillet-engine-"));
  // The search goes up one level from here, so a built engine is expected at
  // `pagewright/target/release` right in the test's folder. The `shell` folder itself need not
  // exist.
  fixPagewrightFolders({ shellFolder: join(folder, "shell") });
});
afterEach(() => {
  // Comes before the real timers return, so that requests still pending are cleared by the same
  // fake clock that made their timers.
  stopPagewrightSidecar();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

test("an engine beside the manuscript runs for its developers only", async () => {
  const beside = install("work/pagewright/target/release/pagewright-demo", ENGINE);
  const shipped = install("resources/pagewright/pagewright-demo", ENGINE);
  // `resolve` asks `process.cwd()` for relative paths, so the spy is enough to move the search.
  vi.spyOn(process, "cwd").mockReturnValue(join(folder, "work"));
  const found = (resources?: string, usesWorkingDirectory?: boolean) => {
    const resourcesFolder = resources && join(folder, resources);
    const shellFolder = join(folder, "shell");
    fixPagewrightFolders({ shellFolder, resourcesFolder, usesWorkingDirectory });
    return findPagewrightExecutable();
  };

  expect(found("resources", true)).toBe(beside);
  expect(found("resources")).toBe(shipped);
  // Now only the place beside the shell folder is left, where nothing is installed. The two runs
  // below depend on this last setting.
  expect(found()).toBeNull();
  await expect(runPagewrightBridge({})).rejects.toThrow("Pagewright executable not found.");
  await expect(runPagewrightSidecar({})).rejects.toThrow("Pagewright executable not found.");
});

// The two million blanks exceed the 1 MiB that `execFile` accepts by default, so the first case
// needs the raised limit. An expected string is part of an error message, an object is the parsed
// answer.
test.each([
  ["a long answer", { out: `{"pageCount": 3${" ".repeat(2_000_000)}}` }, { pageCount: 3 }],
  ["an error", { out: "{}", err: " No font \n", exit: 1 }, "No font"],
  ["a silent failure", { exit: 1 }, "Command failed"],
  ["no JSON", { out: "Done" }, "Pagewright returned invalid JSON: "],
])("a single run with %s leaves nothing behind", async (_case, request, expected) => {
  install("pagewright/target/release/pagewright-demo", ENGINE);
  const temporary = join(folder, "temporary");
  mkdirSync(temporary);
  // `tmpdir()` reads this variable at each call, so the run makes its folder here and the listing
  // below would show anything left over.
  vi.stubEnv("TMPDIR", temporary);
  const answer = runPagewrightBridge(request);
  if (typeof expected === "string") await expect(answer).rejects.toThrow(expected);
  else expect(await answer).toEqual(expected);
  expect(readdirSync(temporary)).toEqual([]);
});

/** Time stands still for the transport, so a busy machine runs into no time-out. */
function startSidecarTest(): void {
  install("pagewright/target/release/pagewright-demo", ENGINE);
  // The script's own pause of 20 ms runs in another process and still takes real time.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
}

test("replies find their requests, in any order and in any pieces", async () => {
  startSidecarTest();
  // The script holds the first reply back until the second request comes, then sends the second
  // one's reply before it. The caller's `id: 1` must lose against the number that the transport
  // gives: otherwise this reply could settle the first request, which has number 1 when the whole
  // file runs.
  const replies = await Promise.all([
    runPagewrightSidecar({ later: true, ok: true, response: "Zoë" }),
    runPagewrightSidecar({ ok: true, response: "Noël", id: 1 }),
  ]);
  expect(replies).toEqual(["Zoë", "Noël"]);
});

// The last column tells what becomes of another request that is waiting: null when the process
// lives on and still answers it, otherwise the error that it shares.
test.each([
  ["refuses", { ok: false, error: "No document" }, "No document", null],
  ["gives no reason", { ok: false }, "Pagewright sidecar request failed", null],
  ["writes no JSON", { raw: "Hello\n" }, "returned invalid JSON: Hello", "invalid JSON: Hello"],
  ["ends", { exit: 3 }, "Pagewright sidecar exited with code 3", "exited with code 3"],
  ["is killed", { kill: "SIGTERM" }, "Pagewright sidecar exited (SIGTERM)", "exited (SIGTERM)"],
])("when the engine %s, the next request is served", async (_case, request, message, others) => {
  startSidecarTest();
  const other = runPagewrightSidecar({ later: true, ok: true, response: "waited" });
  // Attached before the failure is provoked, or the rejection of the waiting request would count
  // as unhandled.
  const outcome = others
    ? expect(other).rejects.toThrow(others)
    : expect(other).resolves.toBe("waited");
  await expect(runPagewrightSidecar(request)).rejects.toThrow(message);
  expect(await runPagewrightSidecar({ ok: true, response: "next" })).toBe("next");
  await outcome;
});

test("a request that takes too long ends the process, and its late end harms no other", async () => {
  startSidecarTest();
  const requests = [1, 2].map(() => runPagewrightSidecar({ later: true }));
  const outcomes = Promise.allSettled(requests);
  // Both time-outs are due now. The first one stops the process, which clears the second timer and
  // rejects its request as stopped.
  vi.advanceTimersByTime(300);
  // Starts a new process before the killed one has reported its end. That late event must not fail
  // this request.
  const next = runPagewrightSidecar({ ok: true, response: "next" });
  expect((await outcomes).map((outcome) => "reason" in outcome && outcome.reason.message)).toEqual([
    "Pagewright sidecar request timed out",
    "Pagewright sidecar stopped",
  ]);
  expect(await next).toBe("next");
});

test("the engine inside the shell keeps the document between requests", async () => {
  // Nothing is installed yet. The failed search is not remembered, so the same module finds the
  // addon further down.
  await expect(runPagewrightAddon({})).rejects.toThrow("Pagewright native addon not found.");

  // A script stands in for the native module.
  const { extensions } = createRequire(import.meta.url);
  const loadNative = extensions[".node"];
  // The `.js` loader compiles the file as a script instead of loading it as a binary. The table is
  // shared by every `require` in the process, hence the restoring in `finally`.
  extensions[".node"] = extensions[".js"]!;
  install(
    "pagewright-node/pagewright_node.node",
    `exports.NativePageEngine = class {
      constructor(document) {
        this.document = JSON.parse(document);
        if (!this.document.config) throw new Error("No page size");
      }
      layout(request) {
        const { document } = this;
        return JSON.stringify({ document, request: JSON.parse(request), initialLayoutMs: -1 });
      }
    };`,
  );
  try {
    const edit = { index: 0, text: "Then" };
    await expect(runPagewrightAddon({ edit })).rejects.toThrow("has no document yet");

    const document = { paragraphs: ["Once"], pageBreakBefore: [0], config: { width: 5 } };
    // The null count and the absent first page both reach the engine as 0, while the undefined
    // `edit` drops out of the JSON.
    const full = await runPagewrightAddon({ ...document, pageCount: null });
    expect(full).toEqual({
      document,
      request: { firstPage: 0, pageCount: 0, pageBreakBefore: [0] },
      initialLayoutMs: expect.any(Number),
    });
    // The check above would accept -1 as a number, too. This one proves that the measured time has
    // replaced the engine's.
    expect(full).not.toHaveProperty("initialLayoutMs", -1);

    // The constructor throws for want of `config`. The change that follows still meets the
    // document with "Once", so the earlier engine has survived.
    await expect(runPagewrightAddon({ paragraphs: [] })).rejects.toThrow("No page size");
    const change = await runPagewrightAddon({ edit, firstPage: 2 });
    expect(change).toEqual({ document, request: { edit, firstPage: 2 }, initialLayoutMs: -1 });
  } finally {
    extensions[".node"] = loadNative!;
  }
});
