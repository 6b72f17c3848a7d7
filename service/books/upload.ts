import type { Context } from "hono";
import { isRecord } from "../../src/model/isRecord";
import { Refusal } from "../Refusal";
import type { TextMeasures } from "./measureText";
import { convertApart, measureApart } from "./textsApart";

/** A manuscript that has arrived, as a DOCX whatever it came as. */
export interface Upload extends TextMeasures {
  /** Names the first version. */
  label?: string;
  docx: Uint8Array<ArrayBuffer>;
  fileName: string;
  sender?: string;
}

/** The form that a request brings. A connection that breaks off is no refusal: it may pass. */
export async function formOf(context: Context): Promise<FormData> {
  return context.req.formData().catch((cause) => {
    throw new Refusal(503, "The file did not arrive whole. Please try again.", { cause });
  });
}

export async function readUpload(form: FormData): Promise<Upload> {
  const file = fileIn(form, "manuscript");
  const bytes = new Uint8Array(await file.arrayBuffer());
  const isPlainText = /\.txt$/i.test(file.name);
  const docx = isPlainText ? await convertApart(bytes) : bytes;
  const measures = await measureApart(docx).catch((error: Error) => {
    throw new Refusal(400, `${file.name} can't be opened: ${error.message}.`);
  });
  return {
    ...measures,
    docx,
    sender: senderIn(form),
    fileName: isPlainText ? file.name.replace(/txt$/i, "docx") : file.name,
  };
}

export function fileIn(form: FormData, name: string): File {
  const file = form.get(name);
  if (!(file instanceof File)) throw new Refusal(400, "The request brings no file.");
  return file;
}

/** The window that sends a text, if it tells. */
export const senderIn = (form: FormData): string | undefined =>
  /^[0-9a-f]{8}$/.exec(String(form.get("sender")))?.[0];

/** The record that comes along with a manuscript. */
export function bookDataIn(form: FormData): Record<string, unknown> {
  try {
    const data: unknown = JSON.parse(String(form.get("bookData")));
    if (isRecord(data)) return data;
  } catch {
    // Refused below, like any other data that is no record.
  }
  throw new Refusal(400, "The request doesn't say which book the file is.");
}
