/*
 * Starts a browser as a child process and exchanges JSON messages with it over two extra pipes.
 * Every command gets a number and waits in a map until the answer with that number settles its
 * promise, so answers may come in any order. An error or the end of the process rejects all that
 * still wait. Whoever starts a browser must call `end()`, which also removes the profile folder.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Readable, Writable } from "node:stream";

interface Answer {
  id?: number;
  result?: Record<string, unknown>;
  error?: { message: string };
}

interface Waiting {
  resolve: (result: Record<string, unknown>) => void;
  reject: (error: Error) => void;
}

const END_OF_MESSAGE = "\0";
const PATIENCE_MS = 3000;

/** A browser without a window and with a profile of its own, which takes commands through a pipe. */
export class BrowserProcess {
  readonly #process: ChildProcess;
  readonly #profile: string;
  readonly #input: Writable;
  readonly #waiting = new Map<number, Waiting>();
  #lastId = 0;

  private constructor(process: ChildProcess, profile: string) {
    this.#process = process;
    this.#profile = profile;
    // With `--remote-debugging-pipe` the browser reads commands from descriptor 3 and writes
    // answers to 4, so these indexes must match the two last entries of `stdio` in `start`.
    this.#input = process.stdio[3] as Writable;
    this.#listen(process.stdio[4] as Readable);
    process.once("error", (error) => this.#fail(error));
    process.once("exit", () => this.#fail(new Error("The browser has ended.")));
    // Said by its end already.
    this.#input.on("error", () => {});
  }

  static async start(program: string): Promise<BrowserProcess> {
    const profile = await mkdtemp(join(tmpdir(), "quillet-print-"));
    const flags = [
      "--headless",
      "--remote-debugging-pipe",
      `--user-data-dir=${profile}`,
      "--no-first-run",
      "--disable-gpu",
      "--disable-extensions",
      "--disable-background-networking",
      "--disable-component-update",
      "--disable-sync",
    ];
    // For root, who has no rights to give up, the browser doesn't start otherwise.
    if (process.getuid?.() === 0) flags.push("--no-sandbox");
    const child = spawn(program, flags, { stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"] });
    return new BrowserProcess(child, profile);
  }

  /** A command of the browser's debugging protocol, to the browser or to one of its pages. */
  send(
    method: string,
    params: Record<string, unknown> = {},
    sessionId?: string,
  ): Promise<Record<string, unknown>> {
    const id = ++this.#lastId;
    return new Promise((resolve, reject) => {
      if (this.#process.exitCode !== null) reject(new Error("The browser has ended."));
      this.#waiting.set(id, { resolve, reject });
      this.#input.write(JSON.stringify({ id, method, params, sessionId }) + END_OF_MESSAGE);
    });
  }

  /** Leaves nothing behind. */
  async end() {
    // After a kill by signal `exitCode` stays null and `signalCode` is set. Both are asked, since
    // waiting for an exit that has already happened would never finish.
    if (this.#process.exitCode === null && this.#process.signalCode === null) {
      // Listening begins before the command goes out, so that a quick exit isn't missed.
      const ended = once(this.#process, "exit");
      const tooLong = setTimeout(() => this.#process.kill("SIGKILL"), PATIENCE_MS);
      // The exit may come before the answer; `#fail` then rejects this promise, which is no error
      // here.
      this.send("Browser.close").catch(() => {});
      await ended;
      clearTimeout(tooLong);
    }
    await rm(this.#profile, { recursive: true, force: true, maxRetries: 5 });
  }

  #listen(output: Readable) {
    let unfinished = "";
    output.setEncoding("utf8");
    output.on("data", (data: string) => {
      // A chunk can end anywhere. `{"id":1}\0{"id"` gives one message and keeps `{"id"` until the
      // next chunk completes it.
      const messages = (unfinished + data).split(END_OF_MESSAGE);
      unfinished = messages.pop() ?? "";
      for (const message of messages) this.#take(JSON.parse(message));
    });
  }

  #take({ id, result, error }: Answer) {
    const waiting = id === undefined ? undefined : this.#waiting.get(id);
    // Events of the protocol carry no id, and nobody waits for them.
    if (!waiting) return;
    this.#waiting.delete(id!);
    if (error) waiting.reject(new Error(`The browser refused: ${error.message}`));
    else waiting.resolve(result ?? {});
  }

  #fail(error: Error) {
    for (const { reject } of this.#waiting.values()) reject(error);
    this.#waiting.clear();
  }
}
