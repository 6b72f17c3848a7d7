/*
 * Splits the tests into projects: plain ones in Node, component tests in a headless Chromium, and
 * whole-program tests against a served page. The first two extend the Vite config; the
 * whole-program ones don't, and get their page from a global setup instead.
 */
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { chromiumLaunch } from "./e2e/chromium.ts";
import { findElectron, hasDisplay } from "./scripts/runtime.mjs";

/**
 * Used twice: the browser project includes it and the node project excludes it, since
 * "x.browser.test.tsx" also matches node's "*.test.tsx" pattern.
 */
const BROWSER_TESTS = "src/**/*.browser.test.{ts,tsx}";

/** A busy machine is slow, not wrong. */
const patience = {
  testTimeout: 60_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 20_000 } },
};

/**
 * Common to the "e2e" and "electron" projects. The latter joins the list only if Electron is found
 * and there is a display; otherwise an empty array is spread and adds nothing.
 */
const wholeProgram = { ...patience, globalSetup: "e2e/servePage.ts" };

export default defineConfig({
  test: {
    projects: [
      {
        extends: "./vite.config.ts",
        test: {
          ...patience,
          name: "node",
          include: ["{src,shell,service,scripts}/**/*.test.{ts,tsx}"],
          exclude: [BROWSER_TESTS],
        },
      },
      {
        extends: "./vite.config.ts",
        test: {
          ...patience,
          name: "browser",
          include: [BROWSER_TESTS],
          // After the other projects: a busy machine delays keys.
          sequence: { groupOrder: 1 },
          setupFiles: ["scripts/loadTestFonts.ts"],
          browser: {
            enabled: true,
            headless: true,
            connectTimeout: 300_000,
            screenshotFailures: false,
            provider: playwright({ launchOptions: chromiumLaunch }),
            instances: [{ browser: "chromium" }],
          },
        },
      },
      {
        test: { ...wholeProgram, name: "e2e", include: ["e2e/**/*.test.ts"] },
      },
      // In the window of Electron too, where that is installed.
      ...(findElectron() && hasDisplay()
        ? [
            {
              test: {
                ...wholeProgram,
                name: "electron",
                include: ["e2e/{application,author,parity}.test.ts"],
                env: { QUILLET_WINDOW: "electron" },
              },
            },
          ]
        : []),
    ],
  },
});
