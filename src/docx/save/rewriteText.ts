import { commonEnds } from "../../model/commonStretches";
import { formattingEquals } from "../../model/formattingEquals";
import type { ParagraphContent, RunContent } from "../../model/paragraph";
import { characterData } from "../../model/read/parseRun";
import { getChildElements, type XmlElement } from "../../model/read/xml";
import { recordAsRead, type SourceStretch } from "../../model/source";
import { runsIn } from "../write/elementParts";
import { needsPreserving } from "../write/serializeRunContent";
import { escapeXml } from "../write/xmlText";
import { placePieces, type TextPiece } from "./placePieces";

type ItemsInFile = Readonly<{
  items: readonly ParagraphContent[];
  /** The text that their paragraph was read from, its element and their place in it. */
  text: string;
  root: XmlElement;
  place: SourceStretch;
}>;

/**
 * What stands in the file for some items, with the characters that an edit added and took away.
 * Undefined when `edited` is not these items with no more than their text changed.
 */
export function rewriteText(
  { items, text, root, place }: ItemsInFile,
  edited: readonly ParagraphContent[],
): string | undefined {
  if (items.every((item, index) => item === edited[index])) {
    return text.slice(place.start, place.end);
  }
  if (!items.every((item, index) => edited[index] && recordAsRead(edited[index]) === item)) return;
  const [before, after] = [takeTexts(items), takeTexts(edited)];
  const runs = runsIn(root).filter(({ start, end }) => place.start <= start && end <= place.end);
  const inFile = runs.flatMap(textElementsIn).map(characterData).join("");
  const changes = findChanges(before.texts, after.texts);
  const isOnlyText =
    inFile === before.texts.join("") && formattingEquals(before.others, after.others);
  if (!isOnlyText || !changes) return;

  let start = 0;
  const pieces = runs.flatMap((run): TextPiece[] => {
    const texts = textElementsIn(run).flatMap((element): TextPiece[] => {
      const written = applyChanges(text, element, start, changes);
      start += characterData(element).length;
      return written === undefined ? [] : [{ text: written, place: element }];
    });
    const emptied = new Set(texts.map((piece) => !piece.text && piece.place));
    const isEmptied =
      texts.length > 0 &&
      getChildElements(run).every((child) => child.localName === "rPr" || emptied.has(child));
    return isEmptied ? [{ text: "", place: run }] : texts;
  });
  const replaced = pieces.flatMap((piece) => piece.place ?? []);
  return placePieces(text, { ...place, replaced }, pieces).join("");
}

/**
 * The texts of some items, parted wherever anything else stands or a run ends, and all that they say
 * besides.
 */
function takeTexts(items: readonly ParagraphContent[]) {
  const texts = [""];
  const others: unknown[] = [];
  const visit = (item: ParagraphContent | RunContent) => {
    if (item.type === "text") {
      texts.push(texts.pop() + item.text);
      return;
    }
    const { own, held } = open(item);
    others.push(own);
    texts.push("");
    held.forEach(visit);
    others.push("end");
    texts.push("");
  };
  items.forEach(visit);
  return { texts, others };
}

type Opened = Readonly<{ own: object; held: readonly (ParagraphContent | RunContent)[] }>;

function open(item: ParagraphContent | RunContent): Opened {
  if ("content" in item) {
    const { content, ...own } = item;
    return { own, held: content };
  }
  if ("children" in item) {
    const { children, ...own } = item;
    return { own, held: children };
  }
  if ("fieldResult" in item) {
    const { fieldResult, ...own } = item;
    return { own, held: fieldResult };
  }
  return { own: item, held: [] };
}

/** Places count in all the text before the edit. */
type TextChange = Readonly<{
  from: number;
  to: number;
  added: string;
  /** The character beside which the added text belongs. */
  beside: number;
}>;

/** Undefined when there is text where there was none, so that nothing says where it belongs. */
function findChanges(
  before: readonly string[],
  after: readonly string[],
): TextChange[] | undefined {
  const changes: TextChange[] = [];
  let start = 0;
  for (const [index, old] of before.entries()) {
    const present = after[index] ?? "";
    if (present !== old) {
      if (!old) return;
      const { start: head, end: tail } = commonEnds(old, present);
      const [from, to] = [start + head, start + old.length - tail];
      const beside = from < to || head === 0 ? from : from - 1;
      changes.push({ from, to, added: present.slice(head, present.length - tail), beside });
    }
    start += old.length;
  }
  return changes;
}

const textElementsIn = (run: XmlElement) =>
  getChildElements(run).filter(({ localName }) => localName === "t" || localName === "delText");

/** A text element whose first character is number `start`; "" when nothing is left in it. */
function applyChanges(
  text: string,
  element: XmlElement,
  start: number,
  changes: readonly TextChange[],
): string | undefined {
  const end = start + characterData(element).length;
  const own = changes.filter(
    ({ from, to, beside }) =>
      Math.max(from, start) < Math.min(to, end) || (start <= beside && beside < end),
  );
  if (own.length === 0) return;

  const characters = charactersAsWritten(text, element);
  for (const { from, to, added, beside } of own.toReversed()) {
    const first = Math.max(from, start);
    const isHere = start <= beside && beside < end;
    characters.splice(first - start, Math.min(to, end) - first, isHere ? escapeXml(added) : "");
  }
  const content = characters.join("");
  if (!content) return "";
  const startTag = text.slice(element.start, element.contentStart);
  return [
    needsPreserving(content) ? startTag.replace(SPACE_ATTRIBUTE, PRESERVE) : startTag,
    content,
    text.slice(element.contentEnd, element.end),
  ].join("");
}

/** Where a start tag says what becomes of white space or, if it does not, could say so. */
const SPACE_ATTRIBUTE = /\sxml:space\s*=\s*(?:"[^"]*"|'[^']*')|(?=>$)/;
const PRESERVE = ' xml:space="preserve"';

/** For each character of a text what stands for it in the file. */
function charactersAsWritten(text: string, element: XmlElement): string[] {
  const content = text.slice(element.contentStart, element.contentEnd);
  const plain = content.includes("<") ? escapeXml(characterData(element)) : content;
  return [...plain.matchAll(/&#(x?)(\w+);|&\w+;|\r\n|./gs)].flatMap(([written, isHex, code]) => {
    const isPair = code && Number.parseInt(code, isHex ? 16 : 10) > 0xffff;
    return isPair ? [written, ""] : written;
  });
}
