import { existsSync } from "node:fs";
import { join, resolve } from "node:path";

interface EngineFolders {
  /** The folder that the running main script lies in. */
  shellFolder: string;
  /** `process.resourcesPath`, which plain Node does not have. */
  resourcesFolder?: string;
  /** Whether the working directory comes before them, as for those who build the engine. */
  usesWorkingDirectory?: boolean;
}

let folders: EngineFolders | null = null;

/** Says, once at start-up, where the page engine may lie. Before that none is found. */
export function fixPagewrightFolders(where: EngineFolders): void {
  folders = where;
}

/** The engine's program, or null. */
export function findPagewrightExecutable(): string | null {
  const name = process.platform === "win32" ? "pagewright-demo.exe" : "pagewright-demo";
  const built = join("pagewright", "target", "release", name);
  return findEngineFile(built, join("pagewright", name));
}

/** The engine as a module to load into the shell, or null. */
export function findPagewrightAddonPath(): string | null {
  const file = join("pagewright-node", "pagewright_node.node");
  return findEngineFile(file, file);
}

function findEngineFile(built: string, shipped: string): string | null {
  if (!folders) return null;
  const { shellFolder, resourcesFolder, usesWorkingDirectory } = folders;
  const candidates = [resolve(shellFolder, "..", built)];
  if (resourcesFolder) candidates.push(resolve(resourcesFolder, shipped));
  // Opening a book or a link makes any folder the working directory, and what lies there must never run.
  if (usesWorkingDirectory) {
    candidates.unshift(resolve(built));
    if (!resourcesFolder) candidates.push(resolve(shipped));
  }
  return candidates.find((path) => existsSync(path)) ?? null;
}
