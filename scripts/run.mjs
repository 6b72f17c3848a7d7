import { installPackages } from "./prepare.mjs";

// Runs a script that uses the sources: node scripts/run.mjs SCRIPT ARGUMENTS
installPackages();
const { runnerImport } = await import("vite");
const [script] = process.argv.splice(2, 1);
await runnerImport(`./scripts/${script}.ts`);
