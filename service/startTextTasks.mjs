// While the service runs from its sources, its text process does, too.
import { fileURLToPath } from "node:url";
import { runnerImport } from "vite";

const tasks = fileURLToPath(new URL("textTasks.ts", import.meta.url));
await runnerImport(tasks, { configFile: false, logLevel: "error" });
