import { Hono } from "hono";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";
import { codexRoutes } from "./codexRoutes";
import { pdfRoutes } from "./pdf/pdfRoutes";
import type { PrintAddress } from "./pdf/printBook";
import { runRoutes } from "./runRoutes";
import { worldMapRoutes } from "./worldMapRoutes";

/** What is told about a book by counting its text. */
export const analysisRoutes = (printWithoutBrowser?: PrintAddress) =>
  new Hono<ServiceEnv>()
    .route("/", runRoutes())
    .route("/", worldMapRoutes())
    .route("/", codexRoutes())
    .route("/", pdfRoutes(printWithoutBrowser))
    .post("/api/books/:bookId/ai-assist", () => {
      // A suggestion can be accepted into the manuscript: none is better than a made-up one.
      throw new Refusal(403, "The writing helper needs the online service.");
    });
