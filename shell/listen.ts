import type { ListenOptions, Server } from "node:net";

/** Answers what prevents it, or null when the server listens. */
export function listen(
  server: Server,
  options: ListenOptions,
): Promise<NodeJS.ErrnoException | null> {
  return new Promise((resolve) => {
    server.once("error", resolve);
    server.listen(options, () => resolve(null));
  });
}
