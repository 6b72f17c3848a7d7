/*
 * A Vite plugin that adds `licenses.txt` to the bundle: for each package in the lock file that is
 * not marked `dev`, and for the icons, the licence's name and the texts found in its folder.
 */
import { readdirSync, readFileSync } from "node:fs";
import type { Plugin } from "vite";
import lock from "../package-lock.json" with { type: "json" };

interface Package {
  license?: string;
  dev?: boolean;
}

/** Lays the licences of all that is shipped (libraries, fonts, dictionaries, icons) beside it. */
export function licenses(): Plugin {
  return {
    name: "licenses",
    generateBundle() {
      // The entry with the empty key is the program itself.
      const { "": _program, ...packages } = lock.packages;
      const source = Object.entries<Package>(packages)
        .filter(([, { dev }]) => !dev)
        .map(([folder, { license }]) => describeLicense(folder, license))
        .concat(describeLicense("src/ui/icons", "Apache-2.0"))
        .join("\n\n\n");
      this.emitFile({ type: "asset", fileName: "licenses.txt", source });
    },
  };
}

function describeLicense(folder: string, license = ""): string {
  const texts = readdirSync(folder)
    .filter((file) => /^(licen[cs]e|copying|notice)/i.test(file))
    .map((file) => readFileSync(`${folder}/${file}`, "utf8").trim());
  // Only the first `node_modules/` goes, so a nested package still shows its parent:
  // `a/node_modules/b`.
  return [`${folder.replace("node_modules/", "")}: ${license}`, ...texts].join("\n\n");
}
