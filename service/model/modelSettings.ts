import { writeFile } from "node:fs/promises";
import { isRecord } from "../../src/model/isRecord";
import { textOf } from "../jsonBody";
import { readJson } from "../store/jsonFile";
import { shownPath } from "../store/shownPath";

/** The language model of the author's choice. */
interface ModelSettings {
  /** Of the server that runs it. */
  address: string;
  /** Empty for a server that has only one. */
  model: string;
  /** For that server alone: it is never logged, and never answered to the page. */
  key: string;
}

/** The author finds a file to fill in. */
export async function offerModelSettings(file: string) {
  const blank: ModelSettings = { address: "", model: "", key: "" };
  const text = `${JSON.stringify(blank, null, 2)}\n`;
  // Fails when there is one. Where none can be written, the author makes it.
  await writeFile(file, text, { flag: "wx", mode: 0o600 }).catch(() => {});
}

/** Read anew each time, so that a change holds at once. Without a model, the author is told so. */
export async function readModelSettings(
  file: string,
): Promise<ModelSettings | { missing: string }> {
  const need = "The writing helper and the What-If chat need a language model";
  let kept: unknown;
  try {
    kept = await readJson(file);
  } catch {
    return { missing: `${need}, but ${shownPath(file)}, which names it, can’t be read.` };
  }
  const { address, model, key } = isRecord(kept) ? kept : {};
  return textOf(address)
    ? { address: textOf(address), model: textOf(model), key: textOf(key) }
    : { missing: `${need}: fill in ${shownPath(file)} to name one.` };
}
