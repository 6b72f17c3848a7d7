import italic from "@fontsource/carlito/files/carlito-latin-400-italic.woff2?url";
import regular from "@fontsource/carlito/files/carlito-latin-400-normal.woff2?url";
import bold from "@fontsource/carlito/files/carlito-latin-700-normal.woff2?url";

// Text without a font of its own is set in Calibri. Tests measure it as authors see it, whatever fonts
// this machine has.
const faces = [
  new FontFace("Calibri", `url(${regular})`),
  new FontFace("Calibri", `url(${bold})`, { weight: "700" }),
  new FontFace("Calibri", `url(${italic})`, { style: "italic" }),
];
for (const face of await Promise.all(faces.map((face) => face.load()))) document.fonts.add(face);
