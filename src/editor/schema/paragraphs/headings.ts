import type { Node } from "prosemirror-model";
import { paragraphAttrs } from "../base/nodeAttrs";

export interface HeadingEntry {
  text: string;
  /** 0 is the top level. */
  level: number;
  /** The position before the paragraph. */
  pmPos: number;
}

/** The headings in document order, also those in tables and text boxes. */
export function collectHeadings(doc: Node): HeadingEntry[] {
  const headings: HeadingEntry[] = [];
  doc.descendants((node, pmPos) => {
    if (node.type.name !== "paragraph") return true;
    const level = headingLevel(node);
    if (level !== null) {
      const text = readTitle(node);
      if (text) headings.push({ text, level, pmPos });
    }
    return false;
  });
  return headings;
}

/** 0 is the top level, null body text. An outline level decides alone; without one the style's name does. */
export function headingLevel(paragraph: Node): number | null {
  const { outlineLevel, styleId } = paragraphAttrs(paragraph);
  const digit = /^[Hh]eading(\d)$/.exec(styleId ?? "")?.[1];
  const level = outlineLevel ?? Number(digit ?? 0) - 1;
  return level >= 0 && level <= 8 ? level : null;
}

/** The text of a paragraph in one line: "Chapter One" and "The Storm" may stand on two. */
export const readTitle = (paragraph: Node): string =>
  paragraph.children
    .map((child) => child.text ?? (child.type.name === "hardBreak" ? " " : ""))
    .join("")
    .trim();
