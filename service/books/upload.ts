import type { Context } from "hono";
import { isRecord } from "../../src/model/isRecord";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";
import { tryToRemove } from "../store/tryToRemove";
import { writeToDisk } from "../store/writeWhole";
import type { TextMeasures } from "./measureText";
import { convertApart, measureApart, unpackApart } from "./textsApart";
import type { Form } from "./unpackForm";

/** A form that has arrived. */
export interface ReceivedForm extends Form {
  /** Where its file lies for as long as the request lasts, if no book keeps it. */
  path: string;
}

/** A manuscript that has arrived, as a DOCX whatever it came as. */
export interface Upload extends TextMeasures {
  /** Names the first version. */
  label?: string;
  path: string;
  fileName: string;
  sender?: string;
}

export const bringsForm = (context: Context): boolean =>
  context.req.header("Content-Type")?.startsWith("multipart/") ?? false;

/**
 * Lets `work` have the form of a request. It goes straight to the disk: however large it is, it takes no
 * room in the program that holds the author's windows.
 */
export async function receiveForm<Result>(
  { req, var: { author } }: Context<ServiceEnv>,
  work: (form: ReceivedForm) => Promise<Result>,
): Promise<Result> {
  const path = await author.books.newText();
  try {
    await writeToDisk(path, req.raw.body ?? "").catch(refuseBrokenOff);
    const form = await unpackApart(path, req.header("Content-Type") ?? "");
    return await work({ ...form, path });
  } finally {
    await tryToRemove(path);
  }
}

/** A connection that breaks off is no refusal: it may pass. */
function refuseBrokenOff(cause: NodeJS.ErrnoException): never {
  if (cause.code === "ENOSPC") throw cause;
  throw new Refusal(503, "The file did not arrive whole. Please try again.", { cause });
}

export async function readUpload(form: ReceivedForm): Promise<Upload> {
  const { path, fileName } = form;
  const isPlainText = /\.txt$/i.test(fileName);
  if (isPlainText) await convertApart(path);
  const measures = await measureApart(path).catch((error: Error) => {
    throw new Refusal(400, `${fileName} can't be opened: ${error.message}.`);
  });
  return {
    ...measures,
    path,
    sender: senderIn(form),
    fileName: isPlainText ? fileName.replace(/txt$/i, "docx") : fileName,
  };
}

/** The window that sends a text, if it tells. */
export const senderIn = ({ fields }: Form): string | undefined =>
  /^[0-9a-f]{8}$/.exec(fields.sender ?? "")?.[0];

/** The record that comes along with a manuscript. */
export function bookDataIn({ fields }: Form): Record<string, unknown> {
  try {
    const data: unknown = JSON.parse(fields.bookData ?? "");
    if (isRecord(data)) return data;
  } catch {
    // Refused below, like any other data that is no record.
  }
  throw new Refusal(400, "The request doesn't say which book the file is.");
}
