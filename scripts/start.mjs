import { exec } from "node:child_process";
import { installPackages } from "./prepare.mjs";

installPackages();
const { build, preview } = await import("vite");
await build({ logLevel: "warn" });
const server = await preview();
server.printUrls();

// Where no browser opens, the printed address does.
const open = { darwin: "open", win32: "start" }[process.platform] ?? "xdg-open";
exec(`${open} ${server.resolvedUrls.local[0]}`, () => {});
