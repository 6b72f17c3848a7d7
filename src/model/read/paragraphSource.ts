import { isRecord } from "../formattingEquals";
import type { Paragraph } from "../paragraph";
import { isMovedMarker } from "../source";
import type { Theme } from "../theme";
import { parseParagraph } from "./parseParagraph";
import type { XmlElement } from "./xml";

/**
 * Says for each record in a paragraph, down to the texts in its runs, where the elements begin that it
 * was read from. Markers that stand outside the paragraph in the file have none here.
 */
export function readParagraphSource(
  paragraph: Paragraph,
  element: XmlElement,
  theme: Theme,
): ReadonlyMap<object, readonly number[]> {
  // Reading it once more gives the same records, only that this time their origin is followed.
  const read = new Map<object, readonly number[]>();
  const twin = parseParagraph(element, {
    theme,
    trace: {
      read: (record, { start }) => {
        if (!read.has(record)) read.set(record, [start]);
      },
      join: (record, parts) =>
        read.set(
          record,
          parts.flatMap((part) => read.get(part) ?? []),
        ),
    },
  });
  const own = { ...paragraph, content: paragraph.content.filter((item) => !isMovedMarker(item)) };
  const starts = new Map<object, readonly number[]>();
  carryOver(own, twin, read, starts);
  return starts;
}

/** Hands what is known of a record's twin, and of all that the twin holds, to the record. */
function carryOver(
  record: unknown,
  twin: unknown,
  from: ReadonlyMap<object, readonly number[]>,
  to: Map<object, readonly number[]>,
) {
  if (!isRecord(record) || !isRecord(twin)) return;
  const starts = from.get(twin);
  if (starts) to.set(record, starts);
  for (const field in record) carryOver(record[field], twin[field], from, to);
}
