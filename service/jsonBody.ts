import type { HonoRequest } from "hono";
import { isRecord } from "../src/model/isRecord";
import { Refusal } from "./Refusal";

/** The record that a request brings. Each of the fields may be missing, or hold anything. */
export async function jsonBody<Sent>({ req }: Bringing<Sent>): Promise<Unchecked<Sent>> {
  const body: unknown = await req.json().catch(() => undefined);
  if (!isRecord(body)) throw new Refusal(400, "The request holds no record.");
  return body as Unchecked<Sent>;
}

interface Bringing<Sent> {
  req: HonoRequest<string, { json: Sent }>;
}

type Unchecked<Sent> = Partial<Record<keyof Exclude<Sent, FormData>, unknown>>;

/** A text without the white space around it; "" for anything else. */
export const textOf = (value: unknown): string => (typeof value === "string" ? value.trim() : "");
