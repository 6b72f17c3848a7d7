import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { webFonts } from "./scripts/webFonts.ts";

export default defineConfig({
  base: "./",
  plugins: [react(), webFonts()],
});
