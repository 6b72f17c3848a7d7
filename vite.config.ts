import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import manifest from "./package.json" with { type: "json" };
import { contentPolicy } from "./scripts/contentPolicy.ts";
import { licenses } from "./scripts/licenses.ts";
import { webFonts } from "./scripts/webFonts.ts";

// Dictionaries, word lists and fonts are files to fetch, not modules.
const libraries = Object.keys(manifest.dependencies).filter(
  (name) => !/^(@fontsource\/|dictionary-|subtlex-)/.test(name),
);

export default defineConfig({
  base: "./",
  plugins: [react(), webFonts(), licenses(), contentPolicy()],
  // The program's window has the page at a secure address, which would ask for a secure socket.
  server: { hmr: { protocol: "ws" } },
  build: {
    // Plain browsers have the bookshelf on a page of its own.
    rolldownOptions: { input: ["index.html", "bookshelf.html"] },
    // The page is read from the author's own disk: splitting it would save nothing.
    chunkSizeWarningLimit: 5000,
    // The page's policy lets it load fonts, but none that stand in a style sheet.
    assetsInlineLimit: (file) => (/\.woff2?$/.test(file) ? false : undefined),
  },
  // All libraries are prepared before the page opens. One found late, by a worker for instance,
  // would reload the page, and with it a running test.
  optimizeDeps: { include: libraries, entries: ["src/**/*.{ts,tsx}"] },
});
