import { existsSync, readdirSync, readFileSync } from "node:fs";
import { basename } from "node:path";
import type { Plugin } from "vite";

const PACKAGES = "node_modules/@fontsource";
/** By stylesheet the name of the same face in the system's own "Times". */
const FACES = {
  "400.css": "Times-Roman",
  "400-italic.css": "Times-Italic",
  "700.css": "Times-Bold",
  "700-italic.css": "Times-BoldItalic",
};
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

/**
 * `address` says where the page finds a font file, which is given by its path in the repository.
 *
 * Old documents name "Times", which also ends the list for every serif font that nobody has. Where
 * the system lacks it too, Tinos is it: another font's wider letters would fill more pages.
 */
function declareFaces(address: (file: string) => string): string {
  const faces = readdirSync(PACKAGES).flatMap((family) =>
    Object.entries(FACES).flatMap(([face, timesFace]) => {
      const stylesheet = `${PACKAGES}/${family}/${face}`;
      if (!existsSync(stylesheet)) return [];
      const css = readFileSync(stylesheet, "utf8").replace(
        FONT_FILE,
        (_source, name) => `src: url(${address(`${PACKAGES}/${family}/files/${name}`)})`,
      );
      if (family !== "tinos") return css;
      const times = css
        .replaceAll("'Tinos'", "Times")
        .replaceAll("src: ", `src: local(${timesFace}), `);
      return [css, times];
    }),
  );
  return faces.join("\n");
}
