import { createHash } from "node:crypto";
import { createConnection } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";

// This runs before anything is installed: it may use nothing but Node itself.

/** Of a socket's path. macOS cuts off what is longer, Linux a little later. */
const LONGEST_ADDRESS_BYTES = 103;

/** Where the running Quillet of a folder listens. */
export function instanceAddress(folder) {
  const name = `quillet-${createHash("sha256").update(folder).digest("hex").slice(0, 16)}`;
  if (process.platform === "win32") return `\\\\.\\pipe\\${name}`;
  const address = join(folder, "instance");
  return Buffer.byteLength(address) > LONGEST_ADDRESS_BYTES ? join(tmpdir(), name) : address;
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
