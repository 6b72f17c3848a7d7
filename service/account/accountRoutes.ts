import { Hono } from "hono";
import { jsonBody, textOf } from "../jsonBody";
import type { ServiceEnv } from "../serviceEnv";
import { changeSettings, profileOf } from "./profile";

interface Feedback {
  rating: number;
  comment: string;
  app: string;
  givenAt: number;
}

/** The signed-in author: profile, settings and what he thinks of the program. */
export const accountRoutes = () =>
  new Hono<ServiceEnv>()
    .get("/api/users/me", async (context) => context.json(await profileOf(context.var.author)))
    .post("/api/user/settings", async (context) =>
      context.json(await changeSettings(context.var.author, await jsonBody(context))),
    )
    .post("/api/user/feedback", async (context) => {
      const { rating, comment, app } = await jsonBody(context);
      const feedback: Feedback = {
        rating: Number(rating),
        comment: textOf(comment),
        app: textOf(app),
        givenAt: Date.now(),
      };
      await context.var.author.update<Feedback[]>("feedback", (old = []) => [...old, feedback]);
      return context.json({ received: true });
    });
