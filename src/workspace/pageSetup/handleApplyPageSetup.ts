import type { OpenBook } from "../editing/OpenBook";
import { type PageGeometry, setDocxPageGeometry } from "../pageGeometry/docxPageGeometry";
import type { PageSetupResult } from "./PageSetupModal";

/** Gives the open manuscript, with all that is written in it, another page. */
export async function handleApplyPageSetup(
  openBook: OpenBook,
  geometry: PageGeometry,
): Promise<PageSetupResult> {
  let isRefused = false;
  let isSame = false;
  try {
    const docx = await openBook.rewriteDocx(async (before) => {
      const result = await setDocxPageGeometry(before, geometry);
      isRefused = !result.ok;
      // Loading the text anew would only end the author's undo.
      isSame = result.ok && result.buffer === before;
      return result.ok && !isSame ? result.buffer : null;
    });
    return { ok: docx !== null || isSame, multiSection: isRefused };
  } catch {
    return { ok: false, multiSection: false };
  }
}
