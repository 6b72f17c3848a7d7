import { mkdtempSync } from "node:fs";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { Application } from "./application";
import { ElectronApplication } from "./ElectronApplication";

/** The tests run once for each kind of window: their project says for which. */
const Program = process.env.QUILLET_WINDOW === "electron" ? ElectronApplication : Application;

/** Stands in for the author's home folder until the test is over. */
export function makeHomeFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "quillet-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 20 }));
  return folder;
}

/** The program, which ends with the test at the latest. */
export async function startApplication(homeFolder: string, ...args: string[]) {
  const application = await Program.start(homeFolder, ...args);
  onTestFinished(() => application.kill());
  return application;
}
