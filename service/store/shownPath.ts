import { homedir } from "node:os";

/** A path for the author to read, without the name that he has on the computer. */
export const shownPath = (path: string) => path.replace(homedir(), "~");
