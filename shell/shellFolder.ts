import { dirname } from "node:path";
import { fileURLToPath } from "node:url";

/** Where the built shell lies. The built page is in the folder "dist" beside it. */
export const SHELL_FOLDER = dirname(fileURLToPath(import.meta.url));
