/*
 * Puts the service together as one Hono application. Hono runs middleware and routes in the order
 * they are added, so the order here decides who gets how far: first the check of the page's
 * origin, then CORS, then the routes open to anybody, then the sign-in check, the size limits and
 * the authors' routes. Whatever is thrown on the way ends in `answerError`, which turns it into a
 * status and a JSON message.
 */
import { type Context, Hono, type HonoRequest } from "hono";
import { bodyLimit } from "hono/body-limit";
import { cors } from "hono/cors";
import { createMiddleware } from "hono/factory";
import { accountRoutes } from "./account/accountRoutes";
import { signInRoutes, tokenOf } from "./account/signInRoutes";
import { codexRoutes } from "./analysis/codexRoutes";
import { runRoutes } from "./analysis/runRoutes";
import { worldMapRoutes } from "./analysis/worldMapRoutes";
import { answerRequests } from "./answerRequests";
import { bookRoutes } from "./books/bookRoutes";
import { bringsForm } from "./books/upload";
import { versionRoutes } from "./books/versionRoutes";
import { featureRoutes } from "./featureRoutes";
import { modelRoutes } from "./model/modelRoutes";
import { pdfRoutes } from "./pdf/pdfRoutes";
import type { PrintAddress } from "./pdf/printBook";
import { Refusal } from "./Refusal";
import type { ServiceEnv } from "./serviceEnv";
import { DamagedFile } from "./store/jsonFile";
import type { Store } from "./store/Store";
import { activityRoutes } from "./writing/activityRoutes";
import { goalRoutes } from "./writing/goalRoutes";
import { writingRoutes } from "./writing/writingRoutes";

/** Far above any manuscript. It goes to the disk, and no program reads a larger file at once. */
const MAX_FORM_BYTES = 2 ** 31 - 1;

/** Of all else that authors send, which is read into memory. */
const MAX_RECORD_BYTES = 50 * 2 ** 20;

/** From anybody: an e-mail and a password. */
const MAX_SIGN_IN_BYTES = 10_000;

/**
 * The whole service, as an application that answers requests. `modelSettings` is the file in which the
 * author names a language model.
 */
export function createService(
  store: Store,
  modelSettings: string,
  origins: readonly string[],
  printWithoutBrowser?: PrintAddress,
): Hono<ServiceEnv> {
  const service = new Hono<ServiceEnv>();
  service.onError(answerError);
  service.notFound((context) => context.json({ message: "The service doesn't offer this." }, 404));
  service.use(refuseOtherPages(origins));
  // Has to stand before `onlyAuthors`: a browser's preliminary OPTIONS request carries no token
  // and would get a 401. `cors` answers it itself. Without `exposeHeaders` a page's script
  // couldn't read a download's name or the ETag.
  service.use(
    cors({
      origin: [...origins],
      allowMethods: ["GET", "POST", "PUT", "PATCH", "DELETE"],
      allowHeaders: ["Authorization", "Content-Type", "If-None-Match", "X-User-Email"],
      exposeHeaders: ["Content-Disposition", "ETag"],
      maxAge: 600,
    }),
  );

  // Added before the sign-in routes, as a limit that came after them would not be reached.
  service.use(
    "/api/user/login-local",
    bodyLimit({ maxSize: MAX_SIGN_IN_BYTES, onError: tooLarge }),
  );
  // These answer without a token because they are added before `onlyAuthors`. A route moved below
  // that line needs a signed-in author.
  answerRequests(service, {
    ...featureRoutes(store, modelSettings),
    ...signInRoutes(store),
  });
  // Applies to any path from here on, so a request without an author gets a 401 even where the
  // service offers nothing.
  service.use(onlyAuthors(store));
  const limitForm = bodyLimit({ maxSize: MAX_FORM_BYTES, onError: tooLarge });
  const limitRecord = bodyLimit({ maxSize: MAX_RECORD_BYTES, onError: tooLarge });
  // Chosen for each request by its content type: a form of 60 MiB passes, while JSON of that size
  // gets a 413. Standing after `onlyAuthors`, the large limit is open to signed-in authors alone.
  service.use((context, next) => (bringsForm(context) ? limitForm : limitRecord)(context, next));
  // Keys are a method and a path. If two groups held the same key, the later one would silently
  // replace the earlier.
  answerRequests(service, {
    ...accountRoutes,
    ...bookRoutes,
    ...versionRoutes,
    ...goalRoutes,
    ...activityRoutes,
    ...writingRoutes,
    ...runRoutes(),
    ...worldMapRoutes,
    ...codexRoutes,
    ...modelRoutes(modelSettings),
    ...pdfRoutes(printWithoutBrowser),
  });
  return service;
}

/** Programs send no origin: what they may do, the session token decides. */
const refuseOtherPages = (origins: readonly string[]) =>
  createMiddleware(async (context, next) => {
    const origin = context.req.header("Origin");
    // Compared as plain text, so the origin "null", which browsers send for some pages, is refused
    // too unless it is listed.
    if (origin !== undefined && !origins.includes(origin)) {
      throw new Refusal(403, "This page may not use the manuscript service.");
    }
    await next();
  });

const onlyAuthors = (store: Store) =>
  createMiddleware<ServiceEnv>(async (context, next) => {
    const author = store.author((await store.sessions.authorOf(tokenOf(context))) ?? "");
    if (!author) throw new Refusal(401, "Please sign in.");
    // Handlers further down take the author from here, as `receiveForm` does for a place to put
    // its file.
    context.set("author", author);
    await next();
  });

/**
 * Throws instead of answering, so that this refusal takes the same way through `answerError` as
 * the others.
 */
function tooLarge(): never {
  throw new Refusal(413, "This is too large for the manuscript service.");
}

/**
 * Node refuses to send a status line with characters such as "Книга", so those become underscores
 * there. The JSON body keeps the message as it is.
 */
function answerError(error: Error, context: Context<ServiceEnv>) {
  const { status, message } = toRefusal(error, context.req);
  // Of a failed download the page shows the status line only, which holds plain letters.
  context.env.outgoing.statusMessage = message.replace(/[^\x20-\x7e]/g, "_");
  return context.json({ message }, status);
}

function toRefusal(error: Error, { method, path }: HonoRequest): Refusal {
  if (error instanceof Refusal) return error;
  // A full disk is told apart by its error code, which is why `refuseBrokenOff` passes that error
  // on unchanged.
  if ("code" in error && error.code === "ENOSPC") {
    return new Refusal(507, "There is no room left on the disk.");
  }
  // Refusals and a full disk have returned by now, so the console hears of unexpected failures and
  // damaged files. The author is told the details of a damaged file, but of other failures just
  // that something went wrong.
  console.error(`[service] ${method} ${path} failed:`, error);
  if (error instanceof DamagedFile) {
    return new Refusal(500, `${error.message} Put a backup in its place, or move it away.`);
  }
  return new Refusal(500, "The manuscript service failed. Please try again.");
}
