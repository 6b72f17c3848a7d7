import { existsSync, readdirSync, readFileSync } from "node:fs";
import { basename } from "node:path";
import type { Plugin } from "vite";

const PACKAGES = "node_modules/@fontsource";
const FACES = ["400.css", "400-italic.css", "700.css", "700-italic.css"];
// The first format that a face offers, WOFF2, is the one that every browser takes.
const FONT_FILE = /src: url\(\.\/files\/([^)]+)\)[^;]*/g;

/**
 * Serves the installed font packages as the page's own web-font service: the stylesheet `css2` with
 * the faces of every family, of which a browser fetches only what a text uses.
 */
export function webFonts(): Plugin {
  return {
    name: "web-fonts",
    configureServer(server) {
      server.middlewares.use("/css2", (_request, response) => {
        response.setHeader("Content-Type", "text/css");
        response.end(declareFaces((file) => `/${file}`));
      });
    },
    generateBundle() {
      const source = declareFaces((file) => {
        const fileName = `fonts/${basename(file)}`;
        this.emitFile({ type: "asset", fileName, source: readFileSync(file) });
        return fileName;
      });
      this.emitFile({ type: "asset", fileName: "css2", source });
    },
  };
}

/** `address` says where the page finds a font file, which is given by its path in the repository. */
function declareFaces(address: (file: string) => string): string {
  return readdirSync(PACKAGES)
    .flatMap((family) => FACES.map((face) => ({ family, css: `${PACKAGES}/${family}/${face}` })))
    .filter(({ css }) => existsSync(css))
    .map(({ family, css }) =>
      readFileSync(css, "utf8").replace(
        FONT_FILE,
        (_source, name) => `src: url(${address(`${PACKAGES}/${family}/files/${name}`)})`,
      ),
    )
    .join("\n");
}
