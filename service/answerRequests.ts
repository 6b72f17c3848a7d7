import type { HttpBindings } from "@hono/node-server";
import type { Context, Env, Hono } from "hono";
import type { AuthorRequests, OpenRequests, PathIn } from "../src/services/serviceRequests";
import type { ServiceEnv } from "./serviceEnv";

export type AuthorRoutes = Routes<AuthorRequests, ServiceEnv>;
export type OpenRoutes = Routes<OpenRequests, { Bindings: HttpBindings }>;

/** For each request the function that answers it. What a request brings has still to be checked. */
type Routes<Requests, E extends Env> = {
  [Name in keyof Requests]: Requests[Name] extends (...sent: infer Sent) => infer Answer
    ? (context: Context<E, PathIn<Name>, { out: { json: Sent[0] } }>) => Answer | Promise<Answer>
    : never;
};

/** Complete, or the compiler complains: what the page is promised has a route, and nothing else has. */
export function answerRequests(service: Hono<ServiceEnv>, routes: AuthorRoutes | OpenRoutes) {
  for (const [name, answer] of Object.entries<(context: Context) => unknown>(routes)) {
    const [method = "", path = ""] = name.split(/[ ?]/);
    service.on(method, path, async (context) => {
      const answered = await answer(context);
      return answered instanceof Response ? answered : context.json(answered);
    });
  }
}
