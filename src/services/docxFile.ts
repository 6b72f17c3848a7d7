export const DOCX_MIME = "application/vnd.openxmlformats-officedocument.wordprocessingml.document";

/** The browser keeps a blob beside the page, and stores or sends it without moving its bytes. */
export type DocxBytes = ArrayBuffer | Blob;

export const countBytes = (docx: DocxBytes) => (docx instanceof Blob ? docx.size : docx.byteLength);

export const makeDocxFile = (bytes: BlobPart, name: string) =>
  new File([bytes], name, { type: DOCX_MIME });
