import type { SpellCheckAnswer, SpellCheckRequest } from "./spellCheckWorker";

type Failure = { type: "failed"; reason: string };

/** Talks to the worker that knows the dictionary. */
export class SpellCheckWorkerLink {
  private worker: Worker | null = null;
  /** By the id of the request; the only one without an id asks for a dictionary. */
  private readonly pendingRequests = new Map<
    string,
    (answer: SpellCheckAnswer | Failure) => void
  >();

  /** `onFailure` hears when the worker and its dictionary are gone. */
  constructor(private readonly onFailure: () => void) {}

  /** Starts the worker if there is none. It answers also when the worker fails. */
  ask(request: SpellCheckRequest): Promise<SpellCheckAnswer | Failure> {
    this.worker ??= this.start();
    const id = "id" in request.payload ? request.payload.id : "initialized";
    const answer = new Promise<SpellCheckAnswer | Failure>((resolve) => {
      this.pendingRequests.set(id, resolve);
    });
    this.worker.postMessage(request);
    return answer;
  }

  /** For what needs no answer, and no worker either when there is none. */
  tell(request: SpellCheckRequest): void {
    this.worker?.postMessage(request);
  }

  private start(): Worker {
    const worker = new Worker(new URL("./spellCheckWorker.ts", import.meta.url), {
      type: "module",
    });
    worker.onmessage = ({ data }: MessageEvent<SpellCheckAnswer>) => {
      const id = "id" in data ? data.id : data.type;
      this.pendingRequests.get(id)?.(data);
      this.pendingRequests.delete(id);
    };
    worker.onerror = ({ message }) => this.fail(message || "unknown worker error");
    worker.onmessageerror = () => this.fail("worker message error");
    return worker;
  }

  private fail(reason: string): void {
    console.error("[spellCheck] worker fatal error:", reason);
    this.worker?.terminate();
    this.worker = null;
    this.onFailure();
    const owed = [...this.pendingRequests.values()];
    this.pendingRequests.clear();
    for (const answer of owed) answer({ type: "failed", reason });
  }
}
