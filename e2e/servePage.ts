import { execSync } from "node:child_process";
import { preview } from "vite";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    pageUrl: string;
  }
}

/** Builds the page as its users get it and serves it while the tests run. */
export default async function servePage(project: TestProject) {
  // In a process of its own: this one is set up for tests, and libraries would be built for them.
  execSync("npx vite build --logLevel warn", {
    env: { ...process.env, NODE_ENV: "production" },
    stdio: ["ignore", "inherit", "inherit"],
  });
  const server = await preview({ preview: { host: "127.0.0.1" } });
  project.provide("pageUrl", server.resolvedUrls?.local[0] ?? "");
  return () => server.close();
}
