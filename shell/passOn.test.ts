/*
 * Puts `passOn` into a local server between a client and a second server, and checks what each
 * side sees of answers, paths, failures and uploads that break off. Each test starts its own
 * servers.
 */
import { EventEmitter, once } from "node:events";
import { createServer, type RequestListener, request, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { expect, onTestFinished, test } from "vitest";
import { passOn } from "./passOn";

/**
 * Port 0 lets the system choose a free one, which is known only once the server listens.
 */
async function serve(listener: RequestListener): Promise<string> {
  const server = createServer(listener).listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  await once(server, "listening");
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

// Five bytes are announced and "Once" has four, so only the case that adds "." completes the
// answer.
test.each<[string, (answer: ServerResponse) => void, string]>([
  ["a whole answer", (answer) => answer.end("."), "Once."],
  ["one that breaks off", (answer) => answer.destroy(), "terminated"],
  ["one that is cut off", ({ socket }) => socket?.resetAndDestroy(), "terminated"],
])("%s arrives as such", async (_what, finish, expected) => {
  const begun: ServerResponse[] = [];
  const server = await serve((_asked, answer) => {
    begun.push(answer);
    answer.writeHead(200, { "Content-Length": 5 }).write("Once");
  });
  const url = await serve((asked, answer) => passOn(asked, answer, server));
  const response = await fetch(url);
  // `fetch` has returned with the headers by now, so the ending strikes in the middle of the body.
  finish(begun[0]!);
  expect(await response.text().catch(({ message }: Error) => message)).toBe(expected);
});

// As a URL, each of these paths would name the other server as its host. The right server echoes
// what it was asked, so the answer shows both who was reached and that the path came through
// unchanged.
test.each(["//", "/\\", "http://"])("%s and another server don't lead there", async (start) => {
  const server = await serve(({ url }, answer) => answer.end(url));
  const other = (await serve((_asked, answer) => answer.end("A stranger"))).slice("http://".length);
  const { port } = new URL(await serve((asked, answer) => passOn(asked, answer, server)));
  const path = `${start}${other}/api/page?1`;
  const [answer] = await once(request({ host: "127.0.0.1", port, path }).end(), "response");
  expect(await text(answer)).toBe(path);
});

test.each(["GET", "PUT"])("a %s without an answer fails", async (method) => {
  const server = await serve(({ socket }) => void socket.resetAndDestroy());
  const url = await serve((asked, answer) => passOn(asked, answer, server));
  expect(await fetch(url, { method })).toHaveProperty("status", 502);
});

test("a server that closes the connection of a refused upload answers the next request", async () => {
  // A connection is reset at its second request, so the GET gets its 200 only over one that did
  // not carry the PUT.
  const closing = new Set<unknown>();
  const server = await serve(({ method, socket }, answer) => {
    if (closing.has(socket)) socket.resetAndDestroy();
    else answer.writeHead(method === "PUT" ? 507 : 200).end();
    closing.add(socket);
  });
  const url = await serve((asked, answer) => passOn(asked, answer, server));
  const ask = async (method: string) => (await fetch(url, { method })).status;
  expect([await ask("PUT"), await ask("GET")]).toEqual([507, 200]);
});

test("an upload that breaks off does so on the other side, too", async () => {
  const uploads = new EventEmitter();
  const server = await serve((asked) => {
    uploads.emit("begin");
    asked.on("close", () => uploads.emit("end", asked.complete)).resume();
  });
  const url = await serve((asked, answer) => passOn(asked, answer, server));
  // Destroying the request raises an error on it, which would be thrown without a listener.
  const upload = request(url, { method: "PUT" }).on("error", () => {});
  upload.write("Once");
  await once(uploads, "begin");
  upload.destroy();
  // `complete` is false for a request whose body never reached its end.
  expect(await once(uploads, "end")).toEqual([false]);
});
