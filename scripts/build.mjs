import { writeFileSync } from "node:fs";
import { build } from "vite";

// Builds the page into "dist" and the desktop shell into "dist-shell", beside it.

/** In Electron this module is built in; plain Node looks for packages here first, and finds ours. */
const ELECTRON = "node_modules/electron";

await build({ logLevel: "warn" });
await buildScripts("es", {
  main: "shell/main.ts",
  [`${ELECTRON}/index`]: "shell/browserRuntime/electron.ts",
});
// These are run by a browser, which takes one file without imports.
for (const [name, file] of Object.entries({
  bridge: "shell/bridge/bridge.ts",
  [`${ELECTRON}/pageElectron`]: "shell/browserRuntime/inWindow/pageElectron.ts",
  [`${ELECTRON}/frame`]: "shell/browserRuntime/inWindow/frame.ts",
}))
  await buildScripts("cjs", { [name]: file });

describePackage("dist-shell", { name: "quillet", productName: "Quillet", main: "main.js" });
describePackage(`dist-shell/${ELECTRON}`, { name: "electron", main: "index.js" });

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
