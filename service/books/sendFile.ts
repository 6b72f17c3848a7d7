import { open } from "node:fs/promises";
import { Readable } from "node:stream";
import type { Context } from "hono";

const DOCX_TYPE = "application/vnd.openxmlformats-officedocument.wordprocessingml.document";

/** Goes out as it is read, and is open when this answers: then the file may be removed. */
export async function sendDocx(context: Context, path: string, name: string) {
  const file = await open(path);
  const content = Readable.toWeb(file.createReadStream()) as ReadableStream;
  return sendFile(context, content, name, DOCX_TYPE);
}

export const sendPdf = (context: Context, pdf: Uint8Array<ArrayBuffer>, name: string) =>
  sendFile(context, pdf, name, "application/pdf");

type Data = Uint8Array<ArrayBuffer> | ReadableStream;

/** A header holds plain letters only: the real name stands beside them, encoded. */
function sendFile(context: Context, file: Data, name: string, type: string) {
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
