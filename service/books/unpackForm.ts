import { readFile } from "node:fs/promises";
import type { FormPart } from "../../src/services/serviceRequests";
import { Refusal } from "../Refusal";
import { writeToDisk } from "../store/writeWhole";

/** What a request brings beside its file. */
export interface Form {
  fileName: string;
  fields: Partial<Record<FormPart, string>>;
}

/** A file that holds a form, as it arrived, holds only the form's own file afterwards. */
export async function unpackForm(path: string, contentType: string): Promise<Form> {
  const fields: Partial<Record<string, string>> = {};
  let file: { fileName: string; content: Buffer } | undefined;
  for (const { name, fileName, content } of partsOf(await readFile(path), contentType)) {
    if (fileName === undefined) fields[name] = content.toString();
    else file = { fileName, content };
  }
  if (!file) throw new Refusal(400, "The request brings no file.");
  await writeToDisk(path, file.content);
  return { fileName: file.fileName, fields };
}

interface Part {
  name: string;
  fileName?: string;
  content: Buffer;
}

/** Without a copy of any: Node's own reader takes far longer for a large book, and several times its room. */
function* partsOf(form: Buffer, contentType: string): Generator<Part> {
  const [, boundary] = /^multipart\/form-data;.*boundary="?([^";]+)/i.exec(contentType) ?? [];
  if (!boundary) return;
  const mark = `\r\n--${boundary}`;
  for (let start = 0, end = 0; ; start = end + mark.length) {
    const contentStart = form.indexOf("\r\n\r\n", start) + 4;
    end = form.indexOf(mark, contentStart);
    if (contentStart < 4 || end < 0) return;
    const header = form.toString("utf8", start, contentStart);
    yield {
      name: parameterIn(header, "name") ?? "",
      fileName: parameterIn(header, "filename"),
      content: form.subarray(contentStart, end),
    };
  }
}

/** Browsers write a quotation mark as "%22", and a line's end likewise. */
const parameterIn = (header: string, name: string): string | undefined =>
  new RegExp(` ${name}="([^"]*)"`, "i")
    .exec(header)?.[1]
    ?.replace(/%(22|0A|0D)/g, decodeURIComponent);
