import { buildFontString, getFontMetrics } from "../../../layout/measure/textMetrics";
import { loadFontsWithMapping } from "../../../model/webFonts";

/** Most manuscripts are written in one of them. */
const USUAL_FONTS = ["Times New Roman", "Calibri", "Cambria"];
/** Titles are bold, and thoughts italic. */
const LOOKS = [{}, { bold: true }, { italic: true }];

/** Loads and measures what the first page would wait for, or else be laid out again with. */
export async function prepareFonts(): Promise<void> {
  await loadFontsWithMapping(USUAL_FONTS);
  for (const fontFamily of USUAL_FONTS) {
    for (const look of LOOKS) {
      const style = { fontFamily, ...look };
      const faces = await document.fonts.load(buildFontString(style)).catch(() => []);
      // Without them another font would be taken for this one.
      if (faces.length > 0) getFontMetrics(style);
    }
  }
}
