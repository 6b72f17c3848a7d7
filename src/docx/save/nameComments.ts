import { findChildren, getAttribute, parseNumericAttribute } from "../../model/read/xml";
import { readElement } from "../write/readElement";
import { declarePrefixes } from "./partText";

/**
 * The comments part with an id on the last paragraph of each of these comments, by which other parts
 * name it. All else stays as it is.
 */
export function nameComments(part: string, commentIds: ReadonlySet<number>): string {
  const root = readElement(part);
  const nameless = findChildren(root, "comment")
    .filter((comment) => commentIds.has(parseNumericAttribute(comment, "w", "id") ?? 0))
    .flatMap((comment) => findChildren(comment, "p").at(-1) ?? [])
    .filter((paragraph) => getAttribute(paragraph, "w14", "paraId") === undefined);
  if (nameless.length === 0) return part;

  const createName = nameCreator(part);
  const written: string[] = [];
  let at = root.contentStart;
  for (const { start, name } of nameless) {
    const end = start + `<${name}`.length;
    written.push(part.slice(at, end), ` w14:paraId="${createName()}"`);
    at = end;
  }
  const start = declarePrefixes(part.slice(0, root.contentStart), written);
  return [start, ...written, part.slice(at)].join("");
}

/** Makes ids that no paragraph of the part has: their first four digits are new there. */
function nameCreator(part: string): () => string {
  const digits = (value: number) => value.toString(16).toUpperCase().padStart(4, "0");
  const used = new Set(part.match(/(?<=paraId=")[\dA-F]{4}/g));
  let start = 1;
  while (used.has(digits(start))) start++;
  let count = 0;
  return () => digits(start) + digits(count++);
}
