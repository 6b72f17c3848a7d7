import type { BlockContent } from "../../model/document";
import type { Run } from "../../model/paragraph";
import type { StyleDefinitions } from "../../model/styleDefinitions";
import { buildNamespaceDeclarations } from "./namespaces";
import type { Original } from "./original";
import { XML_DECLARATION } from "./serializeDocument";
import { serializeBlockContent } from "./serializeTable";

export type Note = Readonly<{ id: number; content: readonly BlockContent[] }>;

type NoteName = "footnote" | "endnote";

/** What notes are written with. */
type Surroundings = Readonly<{ styles: StyleDefinitions | undefined; original: Original }>;

/** The part with the footnotes or endnotes of a document that was made here. */
export function serializeNotesPart(
  notes: readonly Note[],
  name: NoteName,
  surroundings: Surroundings,
): string {
  const line = (type: string, id: number) =>
    `<w:${name} w:type="${type}" w:id="${id}"><w:p><w:r><w:${type}/></w:r></w:p></w:${name}>`;
  return [
    `${XML_DECLARATION}\n<w:${name}s ${buildNamespaceDeclarations()}>`,
    // The lines that part the notes from the text.
    line("separator", -1),
    line("continuationSeparator", 0),
    ...notes.map((note) => serializeNote(note, name, surroundings)),
    `</w:${name}s>`,
  ].join("");
}

/** The model leaves out the number before the text. */
export function serializeNote(
  { id, content }: Note,
  name: NoteName,
  { styles, original }: Surroundings,
): string {
  const style = findNumberStyle(styles, name);
  const number: Run = {
    type: "run",
    formatting: style ? { styleId: style.styleId } : { vertAlign: "superscript" },
    content: [{ type: "rawXml", xml: `<w:${name}Ref/>` }],
  };
  const [first, ...others] = content;
  const start =
    first?.type === "paragraph" ? { ...first, content: [number, ...first.content] } : first;
  const written = [start, ...others].map((block) =>
    block ? serializeBlockContent(block, original) : "",
  );
  return `<w:${name} w:id="${id}">${written.join("") || "<w:p/>"}</w:${name}>`;
}

/** The style of the numbers, which has this name in the files of every program. */
export const findNumberStyle = (styles: StyleDefinitions | undefined, name: NoteName) =>
  styles?.styles.find((style) => style.name?.toLowerCase() === `${name} reference`);
