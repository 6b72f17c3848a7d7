import { isRecord } from "../../src/model/isRecord";
import { parseAnswer } from "../../src/services/request/answerText";
import { textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import { readModelSettings } from "./modelSettings";

export interface ModelMessage {
  role: "system" | "user" | "assistant";
  content: string;
}

/** A large model on a small machine needs minutes. */
const PATIENCE_MINUTES = 4;

/**
 * Answers what the model says, which is never blank. Whatever goes wrong is a refusal with a sentence
 * for the author. `signal` ends the work at the model too.
 */
export async function askModel(
  settingsFile: string,
  messages: readonly ModelMessage[],
  signal: AbortSignal,
): Promise<string> {
  const settings = await readModelSettings(settingsFile);
  if ("missing" in settings) throw failure(settings.missing);
  const { address, model, key } = settings;
  const timeout = AbortSignal.timeout(PATIENCE_MINUTES * 60_000);
  let response: Response;
  let text: string;
  try {
    response = await fetch(completionsUrl(address), {
      method: "POST",
      headers: {
        "Content-Type": "application/json",
        ...(key && { Authorization: `Bearer ${key}` }),
      },
      body: JSON.stringify({ ...(model && { model }), messages, stream: false }),
      signal: AbortSignal.any([signal, timeout]),
    });
    text = await readText(response);
  } catch (error) {
    if (error instanceof Refusal) throw error;
    throw failure(
      timeout.aborted
        ? `The language model has not answered within ${PATIENCE_MINUTES} minutes.`
        : "The server of the language model can’t be reached.",
    );
  }
  const answer = parseAnswer(text);
  if (!response.ok || (isRecord(answer) && answer.error))
    throw failure(describeError(response.status, answer, key));
  return readContent(answer);
}

/** Far more than any passage. */
const MOST_ANSWER_BYTES = 4 * 2 ** 20;

/** Stops listening to a model that does not end. */
async function readText({ body }: Response): Promise<string> {
  const pieces: Uint8Array[] = [];
  let size = 0;
  for await (const piece of body ?? []) {
    size += piece.length;
    if (size > MOST_ANSWER_BYTES) throw failure("The answer of the language model has no end.");
    pieces.push(piece);
  }
  return new TextDecoder().decode(Buffer.concat(pieces));
}

/** A refusal of the service: a failure of its own would be tried again by the page. */
const failure = (message: string) => new Refusal(424, message);

/** Without the path, and without a password that the address may hold. */
export function serverOf(address: string): string | undefined {
  const url = completionsUrl(address);
  return URL.canParse(url) ? new URL(url).host : undefined;
}

/** The address may already hold a part of the path, as each server's own description gives it. */
function completionsUrl(address: string): string {
  const url = (/^https?:/i.test(address) ? address : `http://${address}`).replace(/\/+$/, "");
  if (url.endsWith("/chat/completions")) return url;
  return `${url}${/\/v\d+$/.test(url) ? "" : "/v1"}/chat/completions`;
}

const MOST_ERROR_CHARS = 200;

/** Servers say in several ways what is wrong, and some repeat the key. */
function describeError(status: number, answer: unknown, key: string): string {
  const { error = answer }: Record<string, unknown> = isRecord(answer) ? answer : {};
  const said = textOf(isRecord(error) ? (error.message ?? error.detail) : error);
  const [line = ""] = (key ? said.replaceAll(key, "…") : said).split("\n");
  const reason = /^[^<]/.test(line) ? line.slice(0, MOST_ERROR_CHARS) : `error ${status}`;
  return `The server of the language model refuses: ${reason}`;
}

/** Why a model stopped before its end. */
const BROKEN_OFF = ["length", "content_filter"];

function readContent(answer: unknown): string {
  const choices = isRecord(answer) && Array.isArray(answer.choices) ? answer.choices : [];
  const [choice]: unknown[] = choices;
  if (!isRecord(choice) || !isRecord(choice.message)) {
    throw failure("What answers at the address of the language model is none.");
  }
  if (BROKEN_OFF.includes(String(choice.finish_reason))) throw brokenOff();
  const refusal = textOf(choice.message.refusal);
  if (refusal) throw refused(refusal);
  const content = withoutThoughts(textOf(choice.message.content));
  if (!content) throw saidNothing();
  return content;
}

/** Of half an answer nothing may be used: the end of a passage would be missing. */
export const brokenOff = () =>
  failure("The language model broke off before the end of its answer, so none of it is used.");

/** `reason` is what it said. */
export const refused = (reason: string) =>
  failure(`The language model refuses: “${reason.slice(0, MOST_ERROR_CHARS)}”`);

export const saidNothing = () => failure("The language model has given an empty answer.");

/** Some models think aloud before they answer. */
const withoutThoughts = (content: string) =>
  content
    .replace(/^.*<\/think(ing)?>/is, "")
    .replace(/^\s*<think(ing)?>.*/is, "")
    .trim();
