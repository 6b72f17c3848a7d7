/*
 * Answers the writing helper and the What-If chat by way of one model call, and differs in how
 * failure is told. The helper checks the passage, asks, and turns what was said into one or more
 * usable answers; a Refusal on the way ends the request. The chat turns a Refusal of the model
 * into a reply that the page can show.
 */
import { randomUUID } from "node:crypto";
import type { AiAssistResult } from "../../src/services/records/aiAssist";
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import { askModel } from "./askModel";
import { assistMessages } from "./assist/assistMessages";
import { curlMarks } from "./assist/curlMarks";
import { readAnswers } from "./assist/readAnswers";
import { FAILED, whatIfMessages } from "./whatIf/whatIfMessages";

/** What a language model answers. `settingsFile` names it. */
export const modelRoutes = (settingsFile: string) =>
  ({
    "POST /api/books/:bookId/ai-assist": async ({ author, bookId, context }) => {
      await author.books.read(bookId);
      const request = await jsonBody(context);
      const passage = textOf(request.text);
      if (!passage) throw new Refusal(400, "There is no text to work on.");
      // The signal of the page's own request goes along, so that the model stops when the page no
      // longer waits.
      const said = await askModel(settingsFile, assistMessages(request), context.req.raw.signal);
      const manuscript = [request.contextBefore, passage, request.contextAfter].join("\n");
      const answers = readAnswers(said, passage).map((answer) => curlMarks(answer, manuscript));
      return toResult(request.mode, answers);
    },
    "POST /api/codex/:bookId/chat": async ({ author, bookId, context }) => {
      const messages = await whatIfMessages(author.books, bookId, await jsonBody(context));
      // As second argument of then, tellRefusal sees failures of askModel alone; those of
      // whatIfMessages end the request.
      const reply = await askModel(settingsFile, messages, context.req.raw.signal).then(
        (content) => ({ id: randomUUID(), content }),
        tellRefusal,
      );
      return { assistantMessage: { ...reply, timestamp: Date.now() } };
    },
  }) satisfies Partial<AuthorRoutes>;

/** In place of an answer: of a failed request the page says only that there was one. */
function tellRefusal(error: unknown) {
  if (!(error instanceof Refusal)) throw error;
  // The ending of the id lets whatIfMessages leave this reply out of later talk.
  return { id: `${randomUUID()}${FAILED}`, content: error.message };
}

function toResult(mode: unknown, answers: readonly string[]): AiAssistResult {
  switch (mode) {
    case "continue":
      return { mode, suggestions: answers };
    case "explain":
      return { mode, explanation: answers.join("\n\n") };
    // Any unknown mode counts as a rewrite, where "B." and "C." become one text with an empty line
    // between.
    default:
      return { mode: "rewrite", suggestion: answers.join("\n\n") };
  }
}
