// The service by itself: node service/serve.mjs FOLDER PORT ORIGIN…
// Port 0 takes any free one. The first line that it prints is its address.
import { fileURLToPath } from "node:url";
import { runnerImport } from "vite";

const [folder, port, ...origins] = process.argv.slice(2);
if (!folder || !port) {
  console.error("node service/serve.mjs FOLDER PORT ORIGIN…");
  process.exit(2);
}
const main = fileURLToPath(new URL("main.ts", import.meta.url));
const { module } = await runnerImport(main, { logLevel: "error" });
const { url, stop } = await module.startService({ folder, port: Number(port), origins });
console.log(url);
for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, stop);
