import type { Image } from "../../model/drawing";
import { isObject } from "../../model/isRecord";
import type { Hyperlink, RunContent } from "../../model/paragraph";
import type { HeaderFooterKind, HeaderFooterReference } from "../../model/section";

type ContentOf<Type extends RunContent["type"]> = Extract<RunContent, { type: Type }>;

/** A record and all that stand in it, in document order. */
export function* recordsIn(value: unknown): Generator<object> {
  if (!isObject(value)) return;
  yield value;
  for (const field in value) yield* recordsIn(value[field]);
}

/** Returns the record itself or another one to write in its place. */
export type EditRecord = (record: object) => object;

/** A copy of `value` with other records in place of some that stand in it; itself when none changes. */
export function replaceRecords<Value>(value: Value, replace: EditRecord): Value {
  if (!isObject(value)) return value;
  const replaced = replace(value);
  const changed = Object.entries(replaced).flatMap(([field, inner]) => {
    const edited = replaceRecords(inner, replace);
    return edited === inner ? [] : [[field, edited]];
  });
  if (replaced === value && changed.length === 0) return value;
  return Object.assign(
    Array.isArray(replaced) ? [...replaced] : { ...replaced },
    Object.fromEntries(changed),
  ) as Value;
}

/** Makes the test whether a record found anywhere is of one type. */
const isOfType =
  <Typed extends Readonly<{ type: string }>>(type: Typed["type"]) =>
  (record: object): record is Typed =>
    "type" in record && record.type === type;

export const isImage = isOfType<Image>("image");
export const isHyperlink = isOfType<Hyperlink>("hyperlink");
export const isRawXml = isOfType<ContentOf<"rawXml">>("rawXml");
export const isFootnoteRef = isOfType<ContentOf<"footnoteRef">>("footnoteRef");
export const isEndnoteRef = isOfType<ContentOf<"endnoteRef">>("endnoteRef");

const KINDS: ReadonlySet<unknown> = new Set<HeaderFooterKind>(["default", "first", "even"]);
export const isHeaderFooterReference = (record: object): record is HeaderFooterReference =>
  "rId" in record && "type" in record && KINDS.has(record.type);
