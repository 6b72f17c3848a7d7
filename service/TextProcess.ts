import { type ChildProcess, fork } from "node:child_process";
import { on } from "node:events";
import { fileURLToPath } from "node:url";
import { TOO_LARGE } from "../src/model/read/docxPackage";
import type { Work } from "./analysis/analyzeText";
import { Refusal } from "./Refusal";
import type { Report, Tasks } from "./textTasks";

const MAX_MEMORY_MB = 2048;
/** Longer than the pauses between the drafts of an author who writes. */
const IDLE_MS = 60_000;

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
    { patienceMs, signal, onStep }: Limits,
  ): Promise<Awaited<ReturnType<Tasks[Name]>>> {
    signal?.throwIfAborted();
    clearTimeout(this.#idleTimer);
    if (!this.#process?.connected) this.#process = startProcess();
    const timeout = AbortSignal.timeout(patienceMs);
    const isOver = signal ? AbortSignal.any([signal, timeout]) : timeout;
    const reports = on(this.#process, "message", { signal: isOver, close: ["exit"] });
    this.#process.send({ name, input });
    try {
      for await (const [report] of reports as AsyncIterable<[Report]>) {
        if (report.type === "step") onStep?.(...report.step);
        else if (report.type === "done") return report.result as Awaited<ReturnType<Tasks[Name]>>;
        else throw toError(report);
      }
    } catch (error) {
      if (!isOver.aborted) throw error;
      this.end();
      signal?.throwIfAborted();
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
  // It ends with the service, and never keeps it.
  started.unref();
  started.channel?.unref();
  return started;
}

const toError = ({ message, status }: Extract<Report, { type: "failed" }>) =>
  status ? new Refusal(status, message) : new Error(message);
