import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { TextWriter, Uint8ArrayReader, ZipReader } from "@zip.js/zip.js";
import type { Node } from "prosemirror-model";
import { Transform } from "prosemirror-transform";
import { repackDocx } from "../src/docx/save/repackDocx";
import { fromProseDoc } from "../src/editor/state/convert/fromProseDoc";
import { toProseDoc } from "../src/editor/state/convert/toProseDoc";
import { commonEnds } from "../src/model/commonStretches";
import type { Document } from "../src/model/document";
import { unzipDocx } from "../src/model/read/docxPackage";
import { parseDocx } from "../src/model/read/parseDocx";
import { sourceOf } from "../src/model/source";
import { writeInto } from "./roundtrip/writeInto";
import { Chance } from "./writing/Chance";
import { compareTexts } from "./writing/compareTexts";
import { drawText } from "./writing/drawText";

/**
 * Opens and saves every DOCX below the given folders: as it is, with one letter typed and, with
 * `--edits N`, after so many edits at random. Says where a part's text did not come back equal, and
 * which text or untouched paragraph an edited book has lost. With `--keep FOLDER` the saved files stay
 * there, for others to judge.
 */
const LETTER = "Q";
/** All that a save changes by itself, and adds where it is missing. */
const MODIFICATION_DATE = /<dcterms:modified[^>]*>[^<]*<\/dcterms:modified>/;
/** What a content control says of its text, which goes when that text is edited. */
const CONTROL_TIES = /<w\d*:(?:dataBinding|showingPlcHdr)[^>]*\/>/g;

console.error = () => {}; // the reader's own log would drown the report
const { folders, keepIn, editCount } = readArguments(process.argv.slice(2));
let passed = 0;
let failed = 0;
for (const path of folders.flatMap(findDocx)) {
  const faults = await checkFile(path).catch((error: Error) => [error.stack ?? String(error)]);
  for (const fault of faults) console.log(`${path}: ${fault}`);
  if (faults.length > 0) failed++;
  else passed++;
}
console.log(`${passed} passed, ${failed} failed`);
process.exitCode = failed > 0 ? 1 : 0;

function readArguments(words: string[]) {
  const take = (name: string) => {
    const at = words.indexOf(name);
    return at < 0 ? undefined : words.splice(at, 2)[1];
  };
  const keepIn = take("--keep");
  if (keepIn) mkdirSync(keepIn, { recursive: true });
  return { keepIn, editCount: Number(take("--edits") ?? 0), folders: words };
}

function findDocx(path: string): string[] {
  if (!statSync(path).isDirectory()) return path.endsWith(".docx") ? [path] : [];
  return readdirSync(path)
    .sort()
    .flatMap((name) => findDocx(join(path, name)));
}

async function checkFile(path: string): Promise<string[]> {
  const bytes = new Uint8Array(readFileSync(path));
  let document: Document;
  try {
    document = await parseDocx(bytes, { preloadFonts: false });
  } catch (error) {
    console.log(`${path} is refused: ${(error as Error).message}`);
    return [];
  }
  const before = await readParts(bytes);
  const mainPart = document.source?.entry ?? "";
  const text = toProseDoc(document, { styles: document.package.styles });
  const save = async (edited: Document, kind: string) => {
    const saved = new Uint8Array(await repackDocx(edited));
    if (keepIn) writeFileSync(join(keepIn, `${kind}-${path.split("/").at(-1)}`), saved);
    return saved;
  };

  const saved = await readParts(await save(fromProseDoc(text, document), "unchanged"));
  const faults = findChangedParts(before, saved).map(
    ({ name, stretch }) => `unchanged, ${name} differs: ${stretch}`,
  );
  const withLetter = typeLetter(text);
  if (!withLetter) return faults;
  const edited = await readParts(await save(fromProseDoc(withLetter, document), "letter"));
  for (const part of findChangedParts(withoutTies(before), withoutTies(edited))) {
    if (part.name === mainPart && part.isOnlyLetter) continue;
    faults.push(`with a letter, ${part.name} differs: ${part.stretch}`);
  }
  if (editCount === 0) return faults;

  const written = writeInto(text, editCount, new Chance(editCount));
  const present = fromProseDoc(written, document);
  const bytesWritten = await save(present, "edited");
  const readMainPart = async ({ buffer }: Uint8Array<ArrayBuffer>) =>
    (await unzipDocx(buffer)).allXml.get(mainPart) ?? "";
  const lost = findLostBlocks(present, await readMainPart(bytes), await readMainPart(bytesWritten));
  const reopened = await parseDocx(bytesWritten, { preloadFonts: false });
  const [expected, found] = [
    written,
    toProseDoc(reopened, { styles: reopened.package.styles }),
  ].map(drawText) as [string, string];
  return [
    ...faults,
    ...lost.map((block) => `after edits, this is no longer there: ${block}`),
    ...(expected === found ? [] : [`after edits, other text: ${compareTexts(expected, found)}`]),
  ];
}

/** The untouched blocks that do not stand in the file as they did. */
function findLostBlocks({ source, package: parts }: Document, before: string, after: string) {
  return parts.document.content.flatMap((block) => {
    const place = source && sourceOf(block, source);
    const text = place ? before.slice(place.start, place.end) : "";
    return after.includes(text) ? [] : shorten(text);
  });
}

/** Types into the middle of the middle piece of text; null when the document has none. */
function typeLetter(doc: Node): Node | null {
  const places: number[] = [];
  doc.descendants((node, pos) => {
    const isNoteNumber = node.marks.some(({ type }) => type.name === "footnoteRef");
    if (!node.text || isNoteNumber) return;
    const middle = Math.floor(node.nodeSize / 2);
    // Characters beyond the first plane are two units long.
    places.push(pos + (/[\uDC00-\uDFFF]/.test(node.text[middle] ?? "") ? middle + 1 : middle));
  });
  const place = places[Math.floor(places.length / 2)];
  if (place === undefined) return null;
  return new Transform(doc).insert(place, doc.type.schema.text(LETTER, doc.resolve(place).marks()))
    .doc;
}

async function readParts(bytes: Uint8Array): Promise<Map<string, string>> {
  const parts = new Map<string, string>();
  for (const entry of await new ZipReader(new Uint8ArrayReader(bytes)).getEntries()) {
    if (entry.directory) continue;
    // Bytes that are no text still differ as text wherever they differ.
    const text = await entry.getData(new TextWriter("latin1"));
    parts.set(entry.filename, text.replace(MODIFICATION_DATE, ""));
  }
  return parts;
}

function withoutTies(parts: Map<string, string>): Map<string, string> {
  return new Map([...parts].map(([name, text]) => [name, text.replace(CONTROL_TIES, "")]));
}

function findChangedParts(before: Map<string, string>, after: Map<string, string>) {
  const names = new Set([...before.keys(), ...after.keys()]);
  return [...names].flatMap((name) => {
    const [old, now] = [before.get(name) ?? "", after.get(name) ?? ""];
    return old === now ? [] : [{ name, ...compare(old, now) }];
  });
}

/** Where two texts differ, in a form that can be read. */
function compare(old: string, now: string) {
  const { start, end } = commonEnds(old, now);
  const removed = old.slice(start, old.length - end);
  const added = now.slice(start, now.length - end);
  return {
    isOnlyLetter: removed === "" && textOfInsertion(now, start, added.length) === LETTER,
    stretch: `${JSON.stringify(shorten(removed))} became ${JSON.stringify(shorten(added))}`,
  };
}

/**
 * The text without tags that was inserted at `start`. What looks inserted may begin inside a tag, when
 * the one before begins alike; it is the same insertion a little further to the left.
 */
function textOfInsertion(part: string, start: number, length: number): string {
  const tag = part.lastIndexOf("<", start);
  const from = part.indexOf(">", tag) < start ? start : tag;
  return part.slice(from, from + length).replace(/<[^>]*>/g, "");
}

function shorten(text: string): string {
  return text.length > 300 ? `${text.slice(0, 300)} …` : text;
}
