import { Hono } from "hono";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";
import { codexRoutes } from "./codexRoutes";
import { runRoutes } from "./runRoutes";
import { worldMapRoutes } from "./worldMapRoutes";

/** What is told about a book by counting its text. */
export const analysisRoutes = () =>
  new Hono<ServiceEnv>()
    .route("/", runRoutes())
    .route("/", worldMapRoutes())
    .route("/", codexRoutes())
    .post("/api/books/:bookId/ai-assist", () => {
      // A suggestion can be accepted into the manuscript: none is better than a made-up one.
      throw new Refusal(403, "The writing helper needs the online service.");
    });
