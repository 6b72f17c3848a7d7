import { Hono } from "hono";
import type { ActivityEvent } from "../../src/services/records/activityEvent";
import type { ServiceEnv } from "../serviceEnv";

export const activityRoutes = () =>
  new Hono<ServiceEnv>()
    .get("/api/activity", async (context) => {
      const events = (await context.var.author.read<ActivityEvent[]>("activity")) ?? [];
      return context.json(events.slice(0, Number(context.req.query("limit")) || undefined));
    })
    .delete("/api/activity", async (context) => {
      await context.var.author.update<ActivityEvent[]>("activity", () => []);
      return context.json({ cleared: true });
    });
