import { type IncomingMessage, request, type ServerResponse } from "node:http";
import { pipeline } from "node:stream";

/** Has another server answer. Where one of the three breaks off, the others hear of it. */
export function passOn(asked: IncomingMessage, answer: ServerResponse, serverUrl: string): void {
  const { origin: _, ...headers } = asked.headers;
  const passed = request(
    // The other server alone: what is asked for may name a third one.
    serverUrl,
    // A connection of its own: one on which an upload was refused half-way is about to be closed.
    { path: asked.url, method: asked.method, headers, agent: false },
    (answered) => {
      answer.writeHead(answered.statusCode ?? 502, answered.statusMessage, answered.headers);
      pipeline(answered, answer, () => {});
    },
  );
  passed.on("error", () => {
    if (!answer.headersSent) answer.writeHead(502).end();
  });
  pipeline(asked, passed, () => {});
}
