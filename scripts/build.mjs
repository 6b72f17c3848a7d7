import { writeFileSync } from "node:fs";
import { build } from "vite";

/** Builds the page into "dist". */
export async function buildPage() {
  await build({ logLevel: "warn" });
}

/**
 * Builds the desktop shell into "dist-shell", beside the page. In Electron the module "electron" is
 * built in; plain Node finds our own one where it looks for packages first.
 */
export async function buildShell() {
  const runtime = "node_modules/electron";
  await buildScripts("es", {
    main: "shell/main.ts",
    [`${runtime}/index`]: "shell/browserRuntime/electron.ts",
  });
  // These are run by a browser, which takes one file without imports.
  for (const [name, file] of Object.entries({
    bridge: "shell/bridge/bridge.ts",
    [`${runtime}/pageElectron`]: "shell/browserRuntime/inWindow/pageElectron.ts",
    [`${runtime}/frame`]: "shell/browserRuntime/inWindow/frame.ts",
  }))
    await buildScripts("cjs", { [name]: file });

  describePackage("dist-shell", { name: "quillet", productName: "Quillet", main: "main.js" });
  describePackage(`dist-shell/${runtime}`, { name: "electron", main: "index.js" });
}

function describePackage(folder, description) {
  const text = JSON.stringify({ ...description, private: true, type: "module" }, null, 2);
  writeFileSync(`${folder}/package.json`, `${text}\n`);
}

function buildScripts(format, input) {
  const extension = format === "es" ? "js" : "cjs";
  return build({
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
