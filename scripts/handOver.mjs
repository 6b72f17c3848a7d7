import { createHash } from "node:crypto";
import { createConnection } from "node:net";
import { join } from "node:path";

// This runs before anything is installed: it may use nothing but Node itself.

/** Where the running Quillet of a folder listens. */
export function instanceAddress(folder) {
  if (process.platform !== "win32") return join(folder, "instance");
  const name = createHash("sha256").update(folder).digest("hex").slice(0, 16);
  return `\\\\.\\pipe\\quillet-${name}`;
}

/** Gives it the command line of a later start. False when nobody is there to take it. */
export function handOver(folder, commandLine) {
  return new Promise((resolve) => {
    const socket = createConnection({ path: instanceAddress(folder), allowHalfOpen: true });
    socket.on("connect", () => socket.end(JSON.stringify(commandLine)));
    socket.on("end", () => resolve(true));
    socket.on("error", () => resolve(false));
    socket.resume();
  });
}
