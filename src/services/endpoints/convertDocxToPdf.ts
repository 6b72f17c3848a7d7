/*
 * Posts a DOCX as a form to the converter and wraps the bytes that come back as a PDF file; a
 * refusal throws with its status and reason.
 */
import { settings } from "../../model/settings";
import { pdfFile } from "./manuscripts";

/** Asks the document-conversion service on the author's own machine. */
export async function convertDocxToPdf(docx: Blob, name = "manuscript.docx"): Promise<File> {
  const body = new FormData();
  body.append("files", docx, name);
  const url = `${settings.pdfConverterUrl}/forms/libreoffice/convert`;
  const response = await fetch(url, { method: "POST", body, credentials: "omit" });
  if (!response.ok) {
    const reason = (await response.text()) || response.statusText;
    throw new Error(`Document service PDF conversion failed (${response.status}): ${reason}`);
  }
  // "Draft.DOCX" becomes "Draft.pdf"; a name without that ending just gains ".pdf".
  return pdfFile(await response.arrayBuffer(), `${name.replace(/\.docx$/i, "")}.pdf`);
}
