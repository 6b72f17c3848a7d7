interface PendingRequest<Answer> {
  resolve: (answer: Answer) => void;
  reject: (error: Error) => void;
}

/**
 * Asks a worker, and matches its answers to the requests by their ids. The worker is started with the
 * first request and kept; one that fails refuses what it still owes, and the next request starts
 * another.
 */
export class WorkerRequests<Answer extends { type: string; id: string }> {
  private worker: Worker | null = null;
  private readonly pending = new Map<string, PendingRequest<Answer>>();

  constructor(
    private readonly startWorker: () => Worker,
    private readonly answerType: Answer["type"],
  ) {}

  /** Posts `{ type, payload }`, to which an id is added. */
  ask(type: string, payload: object): Promise<Answer> {
    this.worker ??= this.start();
    const id = Math.random().toString(36).slice(7);
    const answer = new Promise<Answer>((resolve, reject) => {
      this.pending.set(id, { resolve, reject });
    });
    this.worker.postMessage({ type, payload: { ...payload, id } });
    return answer;
  }

  private start(): Worker {
    const worker = this.startWorker();
    worker.onmessage = ({ data }: MessageEvent<Answer>) => {
      if (data.type !== this.answerType) return;
      this.pending.get(data.id)?.resolve(data);
      this.pending.delete(data.id);
    };
    worker.onerror = ({ message }) => this.fail(message);
    worker.onmessageerror = () => this.fail("unreadable answer");
    return worker;
  }

  private fail(reason: string): void {
    this.worker?.terminate();
    this.worker = null;
    const owed = [...this.pending.values()];
    this.pending.clear();
    for (const { reject } of owed) reject(new Error(`The scan worker failed: ${reason}`));
  }
}
