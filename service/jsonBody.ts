import type { Context } from "hono";
import { isRecord } from "../src/model/isRecord";
import { Refusal } from "./Refusal";

/** The record that a request brings. Its fields may hold anything. */
export async function jsonBody(context: Context): Promise<Record<string, unknown>> {
  const body: unknown = await context.req.json().catch(() => undefined);
  if (!isRecord(body)) throw new Refusal(400, "The request holds no record.");
  return body;
}

/** A text without the white space around it; "" for anything else. */
export const textOf = (value: unknown): string => (typeof value === "string" ? value.trim() : "");
