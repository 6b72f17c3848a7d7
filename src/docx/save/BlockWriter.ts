import type { BlockContent } from "../../model/document";
import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import {
  isMovedMarker,
  type PartSource,
  recordAsRead,
  type SourceNode,
  type SourceStretch,
  sourceOf,
  sourcesOf,
} from "../../model/source";
import type { Table } from "../../model/table";
import type { Theme } from "../../model/theme";
import { serializeTable } from "../write/serializeTable";
import { FileParagraph } from "./FileParagraph";
import { placePieces, type TextPiece } from "./placePieces";
import { rewriteParagraph } from "./rewriteParagraph";
import { rewriteTable } from "./rewriteTable";
import { SourceTexts } from "./sourceTexts";

/** Writes blocks back into the text that they were read from. */
export class BlockWriter {
  /** All that is not as it was read, to see what it needs. */
  readonly changedTexts: string[] = [];
  readonly #text: string;
  readonly #source: PartSource;
  readonly #theme: Theme;
  readonly #texts = new SourceTexts((block) => this.write(block).text);
  /** Markers from between the blocks whose paragraphs have changed since. */
  readonly #markersBefore = new Set<ParagraphContent>();
  /** Those that are still in a paragraph. */
  readonly #markersAfter = new Set<ParagraphContent>();
  readonly #paragraphs = new Map<Paragraph, FileParagraph>();

  constructor(text: string, source: PartSource, theme: Theme) {
    this.#text = text;
    this.#source = source;
    this.#theme = theme;
  }

  /** An untouched block is its own text; a changed one keeps all in it that was not changed. */
  write(block: BlockContent): TextPiece {
    const place = sourceOf(block, this.#source);
    if (place) return { text: this.#textAt(place), place };
    const piece =
      block.type === "paragraph" ? this.#writeParagraph(block) : this.#writeTable(block);
    this.changedTexts.push(piece.text);
    return piece;
  }

  /** Puts what `write` gave into a stretch, among the wrappers and markers that stand there. */
  place(
    pieces: readonly TextPiece[],
    nodes: readonly SourceNode[],
    stretch: SourceStretch,
  ): string[] {
    const kept = new Set(pieces.map(({ place }) => place));
    const hasKept = (node: SourceNode): boolean =>
      kept.has(node) || (node.type === "wrapper" && node.content.some(hasKept));
    const lostMarkers = this.#findLostMarkers();
    const replaced: SourceStretch[] = [];
    const ends: number[] = [];
    const visit = (node: SourceNode) => {
      if (node.type === "other") {
        if (kept.has(node) || lostMarkers.has(node.start)) replaced.push(node);
        else if (node.name.endsWith("End")) ends.push(node.end);
      } else if (node.type !== "wrapper") {
        replaced.push(node);
      } else if (!hasBlocks(node) || hasKept(node)) {
        node.content.forEach(visit);
        ends.push(node.end);
      } else {
        replaced.push({ start: node.start, end: node.contentStart });
        node.content.forEach(visit);
        replaced.push({ start: node.contentEnd, end: node.end });
      }
    };
    nodes.forEach(visit);
    // A block that came out of a table has its place only there.
    const here = new Set<SourceStretch | undefined>(replaced);
    const placed = pieces.map((piece) => (here.has(piece.place) ? piece : { text: piece.text }));
    return placePieces(this.#text, { ...stretch, replaced, ends }, placed);
  }

  #writeParagraph(paragraph: Paragraph): TextPiece {
    const place = sourceOf(recordAsRead(paragraph), this.#source) ?? undefined;
    const sources = sourcesOf(paragraph).flatMap((source) => this.#findParagraph(source) ?? []);
    if (place) {
      const before = sources.flatMap(({ record }) => record.content);
      for (const item of before) if (isMovedMarker(item)) this.#markersBefore.add(item);
      for (const item of paragraph.content) if (isMovedMarker(item)) this.#markersAfter.add(item);
    }
    return { text: rewriteParagraph(paragraph, sources, this.#texts), place };
  }

  #findParagraph(record: Paragraph): FileParagraph | undefined {
    const known = this.#paragraphs.get(record);
    const place = sourceOf(record, this.#source);
    if (known || !place) return known;
    const paragraph = new FileParagraph(record, this.#textAt(place), this.#theme);
    this.#paragraphs.set(record, paragraph);
    return paragraph;
  }

  #writeTable(table: Table): TextPiece {
    const before = recordAsRead(table);
    const place = sourceOf(before, this.#source);
    if (!place) return { text: serializeTable(table, this.#texts) };
    const text = rewriteTable(table, {
      text: this.#text,
      place,
      texts: this.#texts,
      placeBlocks: (blocks, nodes, stretch) => {
        const pieces = blocks.map((block) => this.write(block));
        return this.place(pieces, nodes, stretch).join("");
      },
    });
    return { text, place };
  }

  #textAt({ start, end }: SourceStretch): string {
    return this.#text.slice(start, end);
  }

  /** Where the markers stand that went with the part of a paragraph that they belonged to. */
  #findLostMarkers(): ReadonlySet<number | undefined> {
    const lost = [...this.#markersBefore].filter((marker) => !this.#markersAfter.has(marker));
    return new Set(lost.map((marker) => sourceOf(marker, this.#source)?.start));
  }
}

const hasBlocks = (node: SourceNode): boolean =>
  node.type === "wrapper" ? node.content.some(hasBlocks) : node.type !== "other";
