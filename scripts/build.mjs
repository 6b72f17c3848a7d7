import { readdirSync, writeFileSync } from "node:fs";
import { hashFiles, hashFolder, rebuild } from "./rebuild.mjs";

// Builds the page into "dist" and the desktop shell into "dist-shell", beside it: what has changed
// since the last time.

/** In Electron this module is built in; plain Node looks for packages here first, and finds ours. */
const ELECTRON = "node_modules/electron";

// Also for whoever measures or tests it: libraries would be built for their developers.
process.env.NODE_ENV = "production";
const shared = [
  Object.entries(process.env)
    .filter(([name]) => /^VITE_/.test(name))
    .sort(),
  hashFiles(readdirSync(".").filter((name) => /\.(html|json|ts)$|^\.env/.test(name))),
  hashFolder("scripts"),
  hashFolder("src"),
];
await rebuild("dist", [...shared, hashFolder("public")], buildPage);
await rebuild("dist-shell", [...shared, hashFolder("shell"), hashFolder("service")], buildShell);

async function buildPage() {
  const { build } = await import("vite");
  await build({ logLevel: "warn" });
}

async function buildShell() {
  await buildScripts("es", {
    main: "shell/main.ts",
    textTasks: "service/textTasks.ts",
    [`${ELECTRON}/index`]: "shell/browserRuntime/electron.ts",
  });
  // These are run by a browser, which takes one file without imports.
  for (const [name, file] of Object.entries({
    bridge: "shell/bridge/bridge.ts",
    [`${ELECTRON}/pageElectron`]: "shell/browserRuntime/inWindow/pageElectron.ts",
    [`${ELECTRON}/frame`]: "shell/browserRuntime/inWindow/frame.ts",
    [`${ELECTRON}/question`]: "shell/browserRuntime/inWindow/question.ts",
  }))
    await buildScripts("cjs", { [name]: file });

  describePackage("dist-shell", { name: "quillet", productName: "Quillet", main: "main.js" });
  describePackage(`dist-shell/${ELECTRON}`, { name: "electron", main: "index.js" });
}

async function buildScripts(format, input) {
  const { build } = await import("vite");
  const extension = format === "es" ? "js" : "cjs";
  await build({
    configFile: false,
    logLevel: "warn",
    publicDir: false,
    build: {
      ssr: true,
      target: format === "es" ? "node20" : "chrome120",
      outDir: "dist-shell",
      emptyOutDir: format === "es",
      rolldownOptions: {
        input,
        external: ["electron"],
        output: { format, entryFileNames: `[name].${extension}`, chunkFileNames: "[name].js" },
      },
    },
  });
}

function describePackage(folder, description) {
  const text = JSON.stringify({ ...description, private: true, type: "module" }, null, 2);
  writeFileSync(`${folder}/package.json`, `${text}\n`);
}
