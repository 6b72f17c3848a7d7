import { isRecord } from "../formattingEquals";
import type { Paragraph, ParagraphContent } from "../paragraph";
import { isMovedMarker, type SourceStretch } from "../source";
import type { Theme } from "../theme";
import { parseParagraph } from "./parseParagraph";
import type { ReadingTrace } from "./readingContext";
import { getChildElements, parseXml } from "./xml";

/**
 * Says where the parts of a paragraph stand in `text`, the text that the paragraph was read from:
 * its items, what these hold, and every `formatting` record as the properties element behind it.
 *
 * Several items that came from one element, or from elements that one of them spans, share a
 * stretch: together and in order they stand for it, alone none does. Markers that stand outside the
 * paragraph in the file have no stretch here.
 */
export function readParagraphSource(
  paragraph: Paragraph,
  text: string,
  theme: Theme,
): ReadonlyMap<object, SourceStretch> {
  const [element] = getChildElements(parseXml(text));
  if (!element) return new Map();

  // Reading it once more gives the same records, only that this time their origin is followed.
  const read = new Map<object, SourceStretch>();
  const twin = parseParagraph(element, { theme, trace: followStretches(read) });
  shareOverlaps(twin.content, read);

  const own = { ...paragraph, content: paragraph.content.filter((item) => !isMovedMarker(item)) };
  const stretches = new Map<object, SourceStretch>();
  carryOver(own, twin, read, stretches);
  return stretches;
}

const followStretches = (stretches: Map<object, SourceStretch>): ReadingTrace => ({
  read: (record, { start, end }) => stretches.set(record, { start, end }),
  join: (record, parts) => stretches.set(record, spanOf(parts, stretches)),
});

function spanOf(
  records: readonly object[],
  stretches: ReadonlyMap<object, SourceStretch>,
): SourceStretch {
  const all = records.flatMap((record) => stretches.get(record) ?? []);
  return {
    start: Math.min(...all.map(({ start }) => start)),
    end: Math.max(...all.map(({ end }) => end)),
  };
}

/** Gives items whose stretches overlap one and the same stretch. */
function shareOverlaps(items: readonly ParagraphContent[], stretches: Map<object, SourceStretch>) {
  let group: ParagraphContent[] = [];
  for (const [index, item] of items.entries()) {
    group.push(item);
    const rest = items.slice(index + 1);
    const span = spanOf(group, stretches);
    if (rest.length > 0 && spanOf(rest, stretches).start < span.end) continue;
    for (const member of group) stretches.set(member, span);
    group = [];
  }
}

/** Hands the stretches of a record's twin, and of all that the twin holds, to the record. */
function carryOver(
  record: unknown,
  twin: unknown,
  from: ReadonlyMap<object, SourceStretch>,
  to: Map<object, SourceStretch>,
) {
  if (!isRecord(record) || !isRecord(twin)) return;
  const stretch = from.get(twin);
  if (stretch) to.set(record, stretch);
  for (const field in record) carryOver(record[field], twin[field], from, to);
}
