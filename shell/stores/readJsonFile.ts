import { readFileSync } from "node:fs";
import { isRecord } from "./isRecord";

/** The fields of the object that a JSON file holds: none when the file is missing or damaged. */
export function readJsonFile(path: string): Record<string, unknown> {
  try {
    const content: unknown = JSON.parse(readFileSync(path, "utf8"));
    return isRecord(content) ? content : {};
  } catch {
    return {};
  }
}
