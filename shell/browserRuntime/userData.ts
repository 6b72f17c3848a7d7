import { mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { browserProfile } from "../../scripts/runtime.mjs";

/** Holds what only this user may reach: the browser's profile, the instance's socket, the key. */
export const PRIVATE_FOLDER = dirname(browserProfile);

mkdirSync(PRIVATE_FOLDER, { recursive: true, mode: 0o700 });
