import { execSync } from "node:child_process";
import { preview } from "vite";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    pageUrl: string;
  }
}

/** Builds page and shell as their users get them, and serves the page while the tests run. */
export default async function servePage(project: TestProject) {
  execSync("node scripts/build.mjs", { stdio: ["ignore", "inherit", "inherit"] });
  const server = await preview({ preview: { host: "127.0.0.1" } });
  project.provide("pageUrl", server.resolvedUrls?.local[0] ?? "");
  return () => server.close();
}
