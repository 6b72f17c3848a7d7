import { EventEmitter } from "node:events";
import type { Readable, Writable } from "node:stream";
import type { CDPSession } from "playwright";

/** One conversation in the browser's debugging protocol, whose types the test tool brings. */
export type Session = Pick<CDPSession, "send" | "on">;

interface Message {
  id?: number;
  sessionId?: string;
  method?: string;
  params?: unknown;
  result?: unknown;
  error?: { message: string };
}

/** Speaks with a browser over the pipe that belongs to the two processes. */
export class BrowserConnection {
  private nextId = 1;
  private readonly waiting = new Map<number, (answer: Message) => void>();
  private readonly listeners = new Map<string | undefined, EventEmitter>();
  /** With the browser itself. */
  readonly browser = this.openSession();

  constructor(
    private readonly toBrowser: Writable,
    private readonly fromBrowser: Readable,
  ) {
    // Writing to a browser that has just ended is no fault: whoever waits for the answer hears of it.
    toBrowser.on("error", () => {});
    fromBrowser.on("close", () => {
      for (const id of this.waiting.keys()) this.receive({ id, error: HAS_ENDED });
    });
    let pieces: Buffer[] = [];
    fromBrowser.on("data", (data: Buffer) => {
      let start = 0;
      for (let end = data.indexOf(0); end >= 0; end = data.indexOf(0, start)) {
        pieces.push(data.subarray(start, end));
        this.receive(JSON.parse(Buffer.concat(pieces).toString()));
        pieces = [];
        start = end + 1;
      }
      pieces.push(data.subarray(start));
    });
  }

  /** With one page of the browser. */
  openSession(sessionId?: string): Session {
    const events = new EventEmitter();
    this.listeners.set(sessionId, events);
    const send = (method: string, params: unknown = {}) => {
      const answer = new Promise((resolve, reject) => {
        const id = this.nextId++;
        this.waiting.set(id, ({ result, error }) => {
          if (error) reject(new Error(`${method}: ${error.message}`));
          else resolve(result);
        });
        const message = JSON.stringify({ id, sessionId, method, params });
        this.toBrowser.write(`${message}\0`, (failure) => {
          // What the browser had started may hold its end open a little longer.
          if (failure || this.fromBrowser.destroyed) this.receive({ id, error: HAS_ENDED });
        });
      });
      // Whoever does not wait for the answer does not mind that a page has just gone.
      answer.catch(() => {});
      return answer;
    };
    return Object.assign(events, { send }) as unknown as Session;
  }

  private receive(message: Message): void {
    if (message.id === undefined) {
      this.listeners.get(message.sessionId)?.emit(message.method ?? "", message.params);
    } else {
      this.waiting.get(message.id)?.(message);
      this.waiting.delete(message.id);
    }
  }
}

const HAS_ENDED = { message: "The browser has ended." };

/** All that a stream of the browser holds. */
export async function readStream(session: Session, handle: string): Promise<Buffer<ArrayBuffer>> {
  const pieces: Buffer[] = [];
  for (;;) {
    const { data, base64Encoded, eof } = await session.send("IO.read", {
      handle,
      size: PIECE_BYTES,
    });
    pieces.push(Buffer.from(data, base64Encoded ? "base64" : "utf8"));
    if (eof) break;
  }
  session.send("IO.close", { handle });
  return Buffer.concat(pieces);
}

const PIECE_BYTES = 4 * 2 ** 20;
