import { exportBookPdf } from "../../services/endpoints/manuscripts";
import { saveBookDraft } from "../../services/endpoints/versions";
import type { Account } from "../../services/records/userProfile";
import { saveBlobDownload } from "../../services/saveBlobDownload";

export interface PdfExport extends Account {
  bookId: string;
  /** The DOCX of the open document; null when none is open. */
  serialize: () => Promise<ArrayBuffer | null>;
  /** Gives what says later whether the text is still the same. */
  rememberText?: (() => () => boolean) | undefined;
}

/** Gives the service the text as it stands, and gives back the PDF that it makes of it. */
export async function makePdf({ bookId, token, userEmail, serialize }: PdfExport): Promise<File> {
  const docx = await serialize();
  if (docx) await saveBookDraft(bookId, docx, token, userEmail);
  return exportBookPdf(bookId, token, userEmail);
}

/** Where it goes is for the author to say. */
export async function savePdf(pdf: File): Promise<void> {
  // The service's name for it says nothing of the folders on this machine.
  const name = pdf.name.split(/[\\/]/).at(-1) || "manuscript.pdf";
  const shell = window.DesktopBridge;
  if (shell?.saveFileGeneric) await shell.saveFileGeneric(await pdf.arrayBuffer(), name);
  else if (shell?.saveFile) await shell.saveFile(await pdf.arrayBuffer(), name);
  else saveBlobDownload(pdf, name);
}
