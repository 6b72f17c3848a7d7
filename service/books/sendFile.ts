import type { Context } from "hono";

const DOCX_TYPE = "application/vnd.openxmlformats-officedocument.wordprocessingml.document";

type Bytes = Uint8Array<ArrayBuffer>;

export const sendDocx = (context: Context, docx: Bytes, name: string) =>
  sendFile(context, docx, name, DOCX_TYPE);

export const sendPdf = (context: Context, pdf: Bytes, name: string) =>
  sendFile(context, pdf, name, "application/pdf");

/** A header holds plain letters only: the real name stands beside them, encoded. */
function sendFile(context: Context, file: Bytes, name: string, type: string) {
  const plain = name.replace(/[^\x20-\x7e]|["\\]/g, "_");
  return context.body(file, 200, {
    "Content-Type": type,
    "Content-Disposition": `attachment; filename="${plain}"; filename*=UTF-8''${encodeName(name)}`,
  });
}

const encodeName = (name: string) =>
  encodeURIComponent(Buffer.from(name).toString()).replace(
    /['()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16)}`,
  );
