import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { settings } from "../model/settings";

interface Answer {
  status?: number;
  /** What follows the status in the first line. */
  reason?: string;
  headers?: Record<string, string>;
  body?: string | object;
  /** Ends the connection in the middle of the answer. */
  breaksOff?: boolean;
}

export interface SeenRequest {
  /** Method and path, as they were sent. */
  line: string;
  headers: IncomingMessage["headers"];
  body: string;
}

/** For tests: a service that answers what it is told, one answer a request, and then the last one again. */
export async function startFaultyService() {
  const requests: SeenRequest[] = [];
  let answers: Answer[] = [{}];
  const server = createServer(async (request, response) => {
    let received = "";
    for await (const chunk of request.setEncoding("latin1")) received += chunk;
    const { method, url, headers } = request;
    requests.push({ line: `${method} ${url}`, headers, body: received });
    const { status = 200, reason = "", body = {}, breaksOff, ...answer } = answers[0] ?? {};
    if (answers.length > 1) answers = answers.slice(1);
    const isText = typeof body === "string";
    const type = isText ? "text/plain" : "application/json";
    const content = isText ? body : JSON.stringify(body);
    const length = Buffer.byteLength(content) + (breaksOff ? 1 : 0);
    const sent = { "Content-Type": type, "Content-Length": String(length), ...answer.headers };
    response.writeHead(status, reason, sent);
    if (breaksOff) response.write(content, () => response.destroy());
    else response.end(content);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  settings.apiBaseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return {
    /** What was asked since `willAnswer`. */
    requests,
    willAnswer(...next: Answer[]) {
      answers = next;
      requests.length = 0;
    },
    stop: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
