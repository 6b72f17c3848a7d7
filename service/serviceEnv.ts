import type { HttpBindings } from "@hono/node-server";
import type { Author } from "./store/Author";

/** What every route finds in its context: whose request it is. */
export type ServiceEnv = { Bindings: HttpBindings; Variables: { author: Author } };
