export const DOCX_MIME = "application/vnd.openxmlformats-officedocument.wordprocessingml.document";

export const makeDocxFile = (bytes: BlobPart, name: string) =>
  new File([bytes], name, { type: DOCX_MIME });
