import { exec } from "node:child_process";
import { installChromium, installPackages } from "./prepare.mjs";

installPackages();
await installChromium();
const { startVitest } = await import("vitest/node");

// Format, lint and types are checked while the tests run, which build the page as well.
const checks = [
  "npx biome ci --colors=off --error-on-warnings",
  "npx tsc",
  "node scripts/checkImports.mjs",
].map(findFaults);
const vitest = await startVitest("test", [], { run: true });
const faults = (await Promise.all(checks)).filter((text) => text !== null);
for (const text of faults) console.log(text);

const tests = vitest.state.getTestModules().flatMap((module) => [...module.children.allTests()]);
const count = (state) => tests.filter((test) => test.result().state === state).length;
// A test file that does not load fails the run without a failed test.
const failed = faults.length + (count("failed") || Number(process.exitCode ?? 0));
console.log(`${count("passed")} passed, ${failed} failed`);
process.exit(failed ? 1 : 0);

/** What the command complains about, or null when it passes. */
function findFaults(command) {
  return new Promise((resolve) => {
    exec(command, { maxBuffer: Infinity }, (error, stdout, stderr) => {
      resolve(error && `\n${command}\n${stdout}${stderr}`);
    });
  });
}
