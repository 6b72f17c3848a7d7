import { homedir } from "node:os";

/**
 * A path for the author to find, without the name that he has on the computer. Windows opens nothing that
 * begins with "~".
 */
export const shownPath = (path: string) =>
  process.platform === "win32" ? path : path.replace(homedir(), "~");
