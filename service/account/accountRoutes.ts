/*
 * Answers requests about the signed-in author, whom each handler receives ready from the router.
 * Bodies are read as JSON of unknown shape, so their values are converted or checked before they
 * are stored with the author.
 */
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody, textOf } from "../jsonBody";
import { changeSettings, profileOf } from "./profile";

interface Feedback {
  rating: number;
  comment: string;
  app: string;
  givenAt: number;
}

/** The signed-in author: profile, settings and what he thinks of the program. */
export const accountRoutes = {
  "GET /api/users/me": ({ author }) => profileOf(author),
  "POST /api/user/settings": async ({ author, context }) =>
    changeSettings(author, await jsonBody(context)),
  "POST /api/user/feedback": async ({ author, context }) => {
    const { rating, comment, app } = await jsonBody(context);
    const feedback: Feedback = {
      rating: Number(rating),
      comment: textOf(comment),
      app: textOf(app),
      givenAt: Date.now(),
    };
    // The first feedback finds no list and starts one; later ones are added behind.
    await author.update<Feedback[]>("feedback", (old = []) => [...old, feedback]);
    return { received: true };
  },
} satisfies Partial<AuthorRoutes>;
