import type { Context, Hono } from "hono";
import type { ParamKeys } from "hono/types";
import type { AuthorRequests, OpenRequests, PathIn } from "../src/services/serviceRequests";
import type { ServiceEnv } from "./serviceEnv";

export type AuthorRoutes = Routes<AuthorRequests, ServiceEnv>;
export type OpenRoutes = Routes<OpenRequests, { Variables: object }>;

/** For each request the function that answers it. What a request brings has still to be checked. */
type Routes<Requests, E extends { Variables: object }> = {
  [Name in keyof Requests]: Requests[Name] extends (...sent: infer Sent) => infer Answer
    ? (
        asked: Asked<E, Sent[0]> & Record<ParamKeys<PathIn<Name>>, string>,
      ) => Answer | Promise<Answer>
    : never;
};

/** Who asks, and the ids in the path, stand beside the context. */
type Asked<E extends { Variables: object }, Sent> = E["Variables"] & {
  context: Context<E, string, { out: { json: Sent } }>;
};

/** Complete, or the compiler complains: what the page is promised has a route, and nothing else has. */
export function answerRequests(service: Hono<ServiceEnv>, routes: AuthorRoutes | OpenRoutes) {
  for (const [name, answer] of Object.entries<(asked: never) => unknown>(routes)) {
    const [method = "", path = ""] = name.split(/[ ?]/);
    service.on(method, path, async (context) => {
      // What a route takes follows from its name, which differs from turn to turn.
      const answered = await answer({ ...context.req.param(), ...context.var, context } as never);
      return answered instanceof Response ? answered : context.json(answered);
    });
  }
}
