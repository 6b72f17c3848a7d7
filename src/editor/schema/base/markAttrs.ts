import type { Mark } from "prosemirror-model";
import type { Definitions } from "../../../model/definitions";
import type { ColorValue } from "../../../model/formatting";

/** The attributes of the marks that have any, by the mark's name in the schema. */
export interface MarkAttrs {
  bold: EmphasisAttrs;
  italic: EmphasisAttrs;
  underline: { style: string; color: ColorValue | null };
  strike: { double: boolean };
  textColor: {
    rgb: string | null;
    themeColor: string | null;
    themeTint: string | null;
    themeShade: string | null;
  };
  /** A highlight name of the file format, or a CSS colour. */
  highlight: { color: string };
  /** Half-points. */
  fontSize: { size: number };
  fontFamily: { ascii: string | null; hAnsi: string | null; asciiTheme: string | null };
  hyperlink: { href: string; tooltip: string | null; rId: string | null };
  footnoteRef: {
    id: string;
    noteType: "footnote" | "endnote";
    /** The id of the note from which this one was copied with its text. */
    copyOf: string | null;
    /** The note itself, where it came with text from another book. */
    definitions: Definitions | null;
  };
  characterSpacing: {
    spacing: number | null;
    position: number | null;
    scale: number | null;
    kerning: number | null;
  };
  emphasisMark: { type: string };
  comment: { commentId: number };
  insertion: RevisionAttrs;
  deletion: RevisionAttrs;
}

export interface EmphasisAttrs {
  /** Set where the text says this itself although its paragraph's style says it too. */
  isOwn: true | null;
}

export interface RevisionAttrs {
  revisionId: number;
  author: string;
  date: string | null;
}

/** The attributes of a mark, by the name of its type. */
export const markAttrs = <Name extends keyof MarkAttrs>(mark: Mark) =>
  mark.attrs as MarkAttrs[Name];
