import { Hono } from "hono";
import type { ServiceEnv } from "../serviceEnv";
import { codexRoutes } from "./codexRoutes";
import { runRoutes } from "./runRoutes";
import { worldMapRoutes } from "./worldMapRoutes";

/** What is told about a book by counting its text. */
export const analysisRoutes = () =>
  new Hono<ServiceEnv>()
    .route("/", runRoutes())
    .route("/", worldMapRoutes())
    .route("/", codexRoutes());
