/*
 * Writes the single pieces that stand inside a run: text, field marks, breaks, symbols and note
 * references. The functions keep no state and add no `w:r`, which is left to the caller. Text and
 * instructions share one helper that escapes them and marks white space to be kept.
 */
import type { RunContent } from "../../model/paragraph";
import { attributes, element, escapeXml } from "./xmlText";

/**
 * Picks the one member of the union that has the given type, so each function accepts just its own
 * kind.
 */
type Content<Type extends RunContent["type"]> = Extract<RunContent, { type: Type }>;

/** White space that a reader would drop or shorten if it were not told to keep it. */
export const needsPreserving = (text: string) =>
  text.startsWith(" ") || text.endsWith(" ") || text.includes("  ");

const textElement = (name: string, text: string, preserveSpace: boolean) =>
  `<${name}${preserveSpace ? ' xml:space="preserve"' : ""}>${escapeXml(text)}</${name}>`;

/**
 * The flag of the model can ask for the attribute where the text alone wouldn't need it, but a
 * false flag can't suppress it: "a  b" gets it regardless.
 */
export const serializeTextContent = ({ text, preserveSpace }: Content<"text">): string =>
  textElement("w:t", text, preserveSpace || needsPreserving(text));

export const serializeInstrText = ({ text }: Pick<Content<"instrText">, "text">): string =>
  textElement("w:instrText", text, needsPreserving(text));

export const serializeTabContent = () => "<w:tab/>";
export const serializeSoftHyphen = () => "<w:softHyphen/>";
export const serializeNoBreakHyphen = () => "<w:noBreakHyphen/>";

/**
 * `clear` counts only for a text-wrapping break. A page break with `clear: "all"` is written with
 * its type alone, and "none" is left out as well.
 */
export function serializeBreakContent({ breakType, clear }: Content<"break">): string {
  const isTextWrapping = breakType === "textWrapping";
  return element("w:br", {
    "w:type": breakType,
    "w:clear": isTextWrapping && clear !== "none" ? clear : undefined,
  });
}

export const serializeSymbolContent = ({ font, char }: Content<"symbol">): string =>
  `<w:sym w:font="${escapeXml(font)}" w:char="${escapeXml(char)}"/>`;

export const serializeNoteReference = ({
  type,
  id,
}: Content<"footnoteRef" | "endnoteRef">): string =>
  element(type === "footnoteRef" ? "w:footnoteReference" : "w:endnoteReference", { "w:id": id });

export const serializeFieldChar = ({
  charType,
  fldLock,
  dirty,
}: Omit<Content<"fieldChar">, "type">): string =>
  `<w:fldChar${attributes({
    "w:fldCharType": charType,
    "w:fldLock": fldLock && "true",
    "w:dirty": dirty && "true",
  })}/>`;
