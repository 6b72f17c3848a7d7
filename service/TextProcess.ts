import { type ChildProcess, fork } from "node:child_process";
import { on } from "node:events";
import { fileURLToPath } from "node:url";
import { TOO_LARGE } from "../src/model/read/docxPackage";
import type { Work } from "./analysis/analyzeText";
import { Refusal } from "./Refusal";
import type { Order, Report, Tasks } from "./textTasks";

const MAX_MEMORY_MB = 2048;
/** Longer than the pauses between the drafts of an author who writes. */
const IDLE_MS = 60_000;

type End = Exclude<Report, { type: "step" }>;

interface Limits {
  patienceMs: number;
  signal?: AbortSignal;
  onStep?: Work["onStep"];
}

/**
 * Works on whole manuscripts in a process of its own. A small file may unpack to more than any memory
 * holds: then that process ends, and not the window in which another book is written.
 */
export class TextProcess {
  #process?: ChildProcess;
  #idleTimer?: ReturnType<typeof setTimeout>;

  /** One task at a time. Fails as the task does, and where it takes too much memory or time. */
  async run<Name extends keyof Tasks>(
    name: Name,
    input: Parameters<Tasks[Name]>,
    limits: Limits,
  ): Promise<Awaited<ReturnType<Tasks[Name]>>> {
    const end = await this.#carryOut({ name, input }, limits);
    if (end.type === "done") return end.result as Awaited<ReturnType<Tasks[Name]>>;
    const { status, code, message } = end;
    throw status ? new Refusal(status, message) : Object.assign(new Error(message), { code });
  }

  async #carryOut(order: Order, { patienceMs, signal, onStep }: Limits): Promise<End> {
    signal?.throwIfAborted();
    clearTimeout(this.#idleTimer);
    if (!this.#process?.connected) this.#process = startProcess();
    const timeout = AbortSignal.timeout(patienceMs);
    const isOver = signal ? AbortSignal.any([signal, timeout]) : timeout;
    const reports = on(this.#process, "message", { signal: isOver, close: ["exit"] });
    this.#process.send(order);
    try {
      for await (const [report] of reports as AsyncIterable<[Report]>) {
        if (report.type !== "step") return report;
        onStep?.(...report.step);
      }
    } catch (error) {
      this.end();
      signal?.throwIfAborted();
      if (!timeout.aborted) throw error;
    } finally {
      // It keeps the memory that a long text took.
      this.#idleTimer = setTimeout(() => this.end(), IDLE_MS).unref();
    }
    throw new Error(TOO_LARGE);
  }

  end() {
    clearTimeout(this.#idleTimer);
    this.#process?.kill("SIGKILL");
    this.#process = undefined;
  }
}

function startProcess(): ChildProcess {
  const file = import.meta.env.DEV ? "startTextTasks.mjs" : "textTasks.js";
  const started = fork(fileURLToPath(new URL(file, import.meta.url)), {
    execArgv: [`--max-old-space-size=${MAX_MEMORY_MB}`],
    serialization: "advanced",
    stdio: ["ignore", "ignore", "ignore", "ipc"],
  });
  // Whoever waits hears of failures. One that comes later must not end the program.
  started.on("error", () => {});
  // It ends with the service, and never keeps it.
  started.unref();
  started.channel?.unref();
  return started;
}
