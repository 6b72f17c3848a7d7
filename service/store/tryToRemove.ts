import { rm } from "node:fs/promises";

/** For a file in nobody's way: one that another program holds may stay. */
export const tryToRemove = (path: string) => rm(path, { force: true }).catch(() => {});
