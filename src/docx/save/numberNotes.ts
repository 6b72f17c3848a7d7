import { findElements } from "../../model/read/findElements";
import { DocxArchive } from "./DocxArchive";
import { replaceStretches } from "./replaceStretches";
import { idOf } from "./withoutComments";

const MAIN_PART = "word/document.xml";

/**
 * A package for other programs, with notes numbered as the text refers to them. Some word processors give the
 * first reference the note with the lowest id, the second one the next, whatever ids these name: after one
 * that was moved, copied or deleted, all notes would stand at the wrong words.
 */
export async function numberNotes(docx: Blob): Promise<Blob> {
  const archive = await DocxArchive.open(await docx.arrayBuffer()).catch(() => null);
  if (!archive) return docx; // Whoever saves a damaged file wants its very bytes.
  const read = (part: string) => archive.read(part).catch(() => undefined);
  let isChanged = false;
  for (const name of ["footnote", "endnote"]) {
    const path = `word/${name}s.xml`;
    const notes = await read(path);
    const text = notes && (await read(MAIN_PART));
    if (!notes || !text) continue;
    const newIds = chooseIds(listIds(text, `${name}Reference`), listIds(notes, name));
    if (newIds.size === 0) continue;
    isChanged = true;
    const renumber = (part: string) =>
      replaceStretches(
        part,
        findElements(part, new RegExp(`w:${name}(?:Reference)?`)).flatMap((element) => {
          const newId = newIds.get(idOf(element));
          const tag = { start: element.start, end: element.contentStart };
          const xml = part.slice(tag.start, tag.end).replace(ID, String(newId));
          return newId === undefined ? [] : { ...tag, xml };
        }),
      );
    archive.write(path, renumber(notes));
    archive.write(MAIN_PART, renumber(text));
  }
  return isChanged ? archive.toBlob(6) : docx;
}

/** Without those of the lines between text and notes, which have a type. */
const listIds = (part: string, name: string): ReadonlySet<number> =>
  new Set(
    findElements(part, new RegExp(`w:${name}`))
      .filter(({ attributes }) => !attributes.has("w:type"))
      .map(idOf),
  );

const ID = /(?<=\sw:id\s*=\s*["'])\d+/;

/** By the ids that change. Notes to which nothing refers come last. */
function chooseIds(
  references: ReadonlySet<number>,
  notes: ReadonlySet<number>,
): ReadonlyMap<number, number> {
  const sorted = [...references].sort((a, b) => a - b);
  const last = sorted.at(-1) ?? 0;
  let highest = [...notes].reduce((a, b) => Math.max(a, b), last);
  const pairs = [
    ...Array.from(references, (id, index) => [id, sorted[index] ?? id] as const),
    ...[...notes]
      .filter((id) => !references.has(id) && id < last)
      .map((id) => [id, ++highest] as const),
  ];
  return new Map(pairs.filter(([id, newId]) => id !== newId));
}
