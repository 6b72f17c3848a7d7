import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { unzipDocx } from "../src/model/read/docxPackage";
import { textToDocx } from "./books/textToDocx";
import { startService } from "./main";

export const ORIGIN = "http://localhost:4173";
export const ANNA = { email: "anna@example.com", password: "a lamp" } as const;

/** A folder of its own for a test, removed after it. */
export async function temporaryFolder(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), "service-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  return folder;
}

/** A service that ends with the test. */
export async function runService(folder?: string): Promise<string> {
  const { url, stop } = await startService({
    folder: folder ?? (await temporaryFolder()),
    port: 0,
    origins: [ORIGIN],
  });
  onTestFinished(stop);
  return url;
}

export const signIn = (url: string, account: object = ANNA) =>
  fetch(`${url}/api/user/login-local`, { method: "POST", body: JSON.stringify(account) });

export type Ask = (request: string, body?: object) => Promise<Response>;

/**
 * Signs in and answers a function that asks in the author's name. It takes "METHOD /path" and what
 * to send: a record goes as JSON, a form as it is.
 */
export async function askAs(url: string, account: object = ANNA): Promise<Ask> {
  const { token } = await (await signIn(url, account)).json();
  return (request, body) => {
    const [method = "", path = ""] = request.split(" ");
    return fetch(url + path, {
      method,
      headers: { Authorization: `Bearer ${token}`, Origin: ORIGIN },
      body: body instanceof FormData ? body : body && JSON.stringify(body),
    });
  };
}

export const docxOf = (text: string) => textToDocx(new TextEncoder().encode(text));

/** The form that brings a manuscript with this text. */
export async function manuscript(text: string, bookData: object): Promise<FormData> {
  const form = new FormData();
  form.set("manuscript", new File([await docxOf(text)], "novel.docx"));
  form.set("bookData", JSON.stringify(bookData));
  return form;
}

export async function draft(text: string): Promise<FormData> {
  const form = new FormData();
  form.set("file", new File([await docxOf(text)], "draft.docx"));
  return form;
}

/** The text of a DOCX that was answered; fails for one that isn't whole. */
export async function textIn(answer: Response | Promise<Response>): Promise<string> {
  const { documentXml = "" } = await unzipDocx(await (await answer).arrayBuffer());
  return documentXml.replace(/<[^>]+>/g, "").trim();
}
