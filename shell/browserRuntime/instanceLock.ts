import { createHash } from "node:crypto";
import { rmSync } from "node:fs";
import { createConnection, createServer, type Server } from "node:net";
import { join } from "node:path";
import { json } from "node:stream/consumers";

export interface CommandLine {
  args: string[];
  workingDirectory: string;
}

/**
 * One program for each folder: the first to come holds the lock until it ends. Whoever comes later
 * hands its command line over and gets null.
 */
export async function takeInstanceLock(
  folder: string,
  ownCommandLine: CommandLine,
  onCommandLine: (commandLine: CommandLine) => void,
): Promise<Server | null> {
  const address = socketAddress(folder);
  const server = createServer({ allowHalfOpen: true }, async (socket) => {
    socket.on("error", () => {});
    try {
      onCommandLine((await json(socket)) as CommandLine);
    } catch {
      // Somebody only wanted to know whether we are there.
    }
    socket.end();
  });
  if (await listen(server, address)) return server;
  if (await handOver(address, ownCommandLine)) return null;
  // The file of a program that was killed: nobody listens there any more.
  rmSync(address, { force: true });
  return (await listen(server, address)) ? server : null;
}

function socketAddress(folder: string): string {
  if (process.platform !== "win32") return join(folder, "instance");
  const name = createHash("sha256").update(folder).digest("hex").slice(0, 16);
  return `\\\\.\\pipe\\quillet-${name}`;
}

function listen(server: Server, address: string): Promise<boolean> {
  return new Promise((resolve) => {
    server.once("error", () => resolve(false));
    server.listen(address, () => resolve(true));
  });
}

/** False when nobody is there to take it. */
function handOver(address: string, commandLine: CommandLine): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = createConnection({ path: address, allowHalfOpen: true });
    socket.on("connect", () => socket.end(JSON.stringify(commandLine)));
    socket.on("end", () => resolve(true));
    socket.on("error", () => resolve(false));
    socket.resume();
  });
}
