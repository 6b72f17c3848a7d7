import { exportBookPdf } from "../../services/endpoints/manuscripts";
import { saveBookDraft } from "../../services/endpoints/versions";
import { saveBlobDownload } from "../../services/saveBlobDownload";

export interface PdfExport {
  bookId: string;
  token: string;
  userEmail: string;
  /** The DOCX of the open document; null when none is open. */
  serialize: () => Promise<ArrayBuffer | null>;
}

/** Gives the service the text as it stands, and the author the PDF that it makes of it. */
export async function exportPdf({ bookId, token, userEmail, serialize }: PdfExport): Promise<void> {
  const docx = await serialize();
  if (docx) await saveBookDraft(bookId, docx, token, userEmail);
  const pdf = await exportBookPdf(bookId, token, userEmail);
  await savePdf(pdf, withoutFolders(pdf.name));
}

/** The service's name for a file says nothing of where on this machine it goes. */
const withoutFolders = (name: string) => name.split(/[\\/]/).at(-1) || "manuscript.pdf";

async function savePdf(pdf: File, name: string): Promise<void> {
  const shell = window.DesktopBridge;
  if (shell?.saveFileGeneric) await shell.saveFileGeneric(await pdf.arrayBuffer(), name);
  else if (shell?.saveFile) await shell.saveFile(await pdf.arrayBuffer(), name);
  else saveBlobDownload(pdf, name);
}
