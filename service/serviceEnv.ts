import type { HttpBindings } from "@hono/node-server";
import type { Author } from "./store/Author";

/** What every route finds in its context: whose request it is. Read it with `context.var.author`. */
export type ServiceEnv = { Bindings: HttpBindings; Variables: { author: Author } };
