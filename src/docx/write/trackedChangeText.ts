import type { TrackedChangeInfo } from "../../model/formatting";
import { attributes } from "./xmlText";

export const CHANGE_TAGS = {
  insertion: "ins",
  deletion: "del",
  moveFrom: "moveFrom",
  moveTo: "moveTo",
} as const;

/** The format wants an id that is a whole number and an author that has a name. */
export function normalizeTrackedChangeInfo({ id, author, date }: TrackedChangeInfo) {
  return {
    id: Number.isInteger(id) && id >= 0 ? id : 0,
    author: author?.trim() || "Unknown",
    date: date?.trim() || undefined,
  };
}

/** Without a blank before the first. */
export function serializeTrackedChangeAttributes(info: TrackedChangeInfo, rsid?: string): string {
  const { id, author, date } = normalizeTrackedChangeInfo(info);
  return attributes({
    "w:id": id,
    "w:author": author,
    "w:date": date,
    "w:rsid": rsid?.trim(),
  }).trimStart();
}

/** `previous` is the properties element as it was; without one, it was empty. */
export function serializePropertyChange(
  name: string,
  { info }: Readonly<{ info: TrackedChangeInfo }>,
  previous: string,
): string {
  const attributeText = serializeTrackedChangeAttributes(info, info.rsid);
  return `<w:${name}Change ${attributeText}>${previous || `<w:${name}/>`}</w:${name}Change>`;
}
