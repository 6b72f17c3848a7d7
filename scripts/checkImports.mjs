import { existsSync, readdirSync, readFileSync } from "node:fs";
import { dirname, posix } from "node:path";

// Says which imports go against the order of the folders: node scripts/checkImports.mjs

/** A file imports from its own folder and from those before it. */
const FOLDERS = [
  "src/model",
  "src/docx",
  "src/ui",
  "src/editor/schema",
  "src/editor/state",
  "src/layout",
  "src/editor/paged",
  "src/editor/ui",
  "src/editor/widget",
  "src/services",
  "src/screens",
  "src/plugins",
  "src/components/editor",
  "src/workspace",
];

/** Programs beside the page, and all that they take from it. */
const PROGRAMS = {
  shell: [
    "src/services/desktopBridge.ts",
    "src/ui/shortcuts.ts",
    "service/main.ts",
    "service/browser",
    "service/pdf/printPages.ts",
    "scripts/chromium.mjs",
    "scripts/handOver.mjs",
    "scripts/hasScheme.mjs",
    "scripts/runtime.mjs",
  ],
  service: ["src/model", "src/docx", "src/services", "scripts/chromium.mjs"],
};

const IMPORT = /(?:from|import|new URL)\s*\(?\s*"(\.[^"?]+)/g;
const isWithin = (path, folder) => path === folder || path.startsWith(`${folder}/`);
const folderOf = (path) => FOLDERS.findIndex((folder) => isWithin(path, folder));

const files = ["src", ...Object.keys(PROGRAMS)].flatMap(listFiles);
const imports = files.flatMap((file) =>
  [...readFileSync(file, "utf8").matchAll(IMPORT)].flatMap(([, path]) => {
    const imported = findFile(posix.join(dirname(file), path));
    return imported ? [{ file, imported }] : [];
  }),
);

const faults = [...imports.filter(isAgainstTheOrder), ...imports.filter(closesACircle)];
for (const { file, imported } of faults) console.log(`${file} may not import ${imported}`);
process.exitCode = faults.length > 0 ? 1 : 0;

function isAgainstTheOrder({ file, imported }) {
  const program = Object.keys(PROGRAMS).find((folder) => isWithin(file, folder));
  if (program) return ![program, ...PROGRAMS[program]].some((place) => isWithin(imported, place));
  // Only the entry stands outside the folders, and puts them together.
  return folderOf(file) >= 0 && (folderOf(imported) < 0 || folderOf(imported) > folderOf(file));
}

/** Two folders side by side never need each other; their tests may. */
function closesACircle({ file, imported }) {
  const [from, to] = [dirname(file), dirname(imported)];
  if (isWithin(from, to) || isWithin(to, from) || isForTests(file)) return false;
  return imports.some(
    (other) =>
      dirname(other.file) === to && dirname(other.imported) === from && !isForTests(other.file),
  );
}

function isForTests(file) {
  return /\.test\.|Fixture\.|\/test[A-Z]/.test(file);
}

function listFiles(folder) {
  if (!existsSync(folder)) return [];
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const path = `${folder}/${entry.name}`;
    if (entry.isDirectory()) return listFiles(path);
    return /\.tsx?$/.test(path) ? [path] : [];
  });
}

function findFile(path) {
  return ["", ".ts", ".tsx"]
    .map((ending) => path + ending)
    .find((file) => /\.\w+$/.test(file) && existsSync(file));
}
