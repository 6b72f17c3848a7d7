import { mkdirSync, rmSync } from "node:fs";
import { createServer, type Server } from "node:net";
import { json } from "node:stream/consumers";
import { handOver, instanceAddress } from "../scripts/handOver.mjs";
import { listen } from "./listen";

export interface CommandLine {
  args: string[];
  workingDirectory: string;
}

/**
 * One program for each folder, whatever its window belongs to: two would write in the same books. The
 * first to come holds the lock until it ends. Whoever comes later hands its command line over and gets
 * null. Fails where nothing can be written.
 */
export async function takeInstanceLock(
  folder: string,
  ownCommandLine: CommandLine,
  onCommandLine: (commandLine: CommandLine) => void,
): Promise<Server | null> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const path = instanceAddress(folder);
  const server = createServer({ allowHalfOpen: true }, async (socket) => {
    socket.on("error", () => {});
    try {
      onCommandLine((await json(socket)) as CommandLine);
    } catch {
      // Whoever asked has ended before it said anything.
    }
    socket.end();
  });
  if (!(await listen(server, { path }))) return server;
  if (await handOver(folder, ownCommandLine)) return null;
  // The file of a program that was killed: nobody listens there any more.
  rmSync(path, { force: true });
  const failure = await listen(server, { path });
  if (failure) throw failure;
  return server;
}
