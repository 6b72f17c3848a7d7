import type { BlockContent } from "../../model/document";
import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import {
  blockAt,
  isMovedMarker,
  type PartSource,
  recordAsRead,
  type SourceNode,
  type SourceStretch,
  sourceOf,
} from "../../model/source";
import type { Table } from "../../model/table";
import type { Theme } from "../../model/theme";
import { serializeParagraph } from "../write/serializeParagraph";
import { serializeTable } from "../write/serializeTable";
import { placePieces, type TextPiece } from "./placePieces";
import { addTextsOf, rewriteParagraph } from "./rewriteParagraph";
import { rewriteTable } from "./rewriteTable";
import { SourceTexts } from "./sourceTexts";
import { withSingleCommentMarks } from "./withoutComments";

/** Writes blocks back into the text that they were read from. */
export class BlockWriter {
  /** All that is not as it was read, to see what it needs. */
  readonly changedTexts: string[] = [];
  readonly #changedParagraphs = new Set<TextPiece>();
  readonly #text: string;
  readonly #source: PartSource;
  readonly #theme: Theme;
  readonly #texts = new SourceTexts((block) =>
    sourceOf(recordAsRead(block), this.#source) ? this.write(block).text : undefined,
  );
  /** Markers from between the blocks whose paragraphs have changed since. */
  readonly #markersBefore = new Set<ParagraphContent>();
  /** Those that are still in a paragraph. */
  readonly #markersAfter = new Set<ParagraphContent>();
  /** All that the part had when it was read, those in tables too. */
  #paragraphs: readonly SourceStretch[] | undefined;

  constructor(text: string, source: PartSource, theme: Theme) {
    this.#text = text;
    this.#source = source;
    this.#theme = theme;
  }

  /**
   * An untouched block is its own text; a changed one keeps all in it that was not changed. `next` is
   * the block behind it.
   */
  write(block: BlockContent, next?: BlockContent): TextPiece {
    const place = sourceOf(block, this.#source);
    if (place) return { text: this.#textAt(place), place };
    const piece =
      block.type === "paragraph" ? this.#writeParagraph(block, next) : this.#writeTable(block);
    this.changedTexts.push(piece.text);
    if (block.type === "paragraph") this.#changedParagraphs.add(piece);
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
    const placed = pieces.map((piece, index) => {
      const place = here.has(piece.place) ? piece.place : undefined;
      if (!this.#changedParagraphs.has(piece)) return place ? piece : { text: piece.text };
      return { text: withSingleCommentMarks(piece.text, pieces[index + 1]?.text), place };
    });
    return placePieces(this.#text, { ...stretch, replaced, ends }, placed);
  }

  #writeParagraph(paragraph: Paragraph, next: BlockContent | undefined): TextPiece {
    const before = recordAsRead(paragraph);
    const place = sourceOf(before, this.#source);
    if (!place) return { text: serializeParagraph(paragraph, this.#texts) };
    for (const item of before.content) if (isMovedMarker(item)) this.#markersBefore.add(item);
    for (const item of paragraph.content) if (isMovedMarker(item)) this.#markersAfter.add(item);
    this.#addJoined(paragraph, place, next);
    return {
      text: rewriteParagraph(paragraph, this.#textAt(place), this.#theme, this.#texts),
      place,
    };
  }

  /**
   * Makes known what stood in paragraphs that the author has joined to this one: some of those right
   * behind it or, after a long deletion, the last one before the next block.
   */
  #addJoined({ content }: Paragraph, place: SourceStretch, next: BlockContent | undefined) {
    const items = new Set(content.map(recordAsRead));
    const own = blockAt(place);
    if (own?.type === "paragraph") for (const item of own.content) items.delete(item);
    if (items.size === 0) return;

    this.#paragraphs ??= paragraphsIn(this.#source.body.content);
    const behind = this.#paragraphs.findIndex(({ start }) => start >= place.end);
    const end = next && sourceOf(recordAsRead(next), this.#source)?.start;
    const last = this.#paragraphs.findLast(({ start }) => end !== undefined && start < end);
    const near = behind < 0 ? [] : this.#paragraphs.slice(behind, behind + MAX_JOINED);
    for (const stretch of new Set([...near, ...(last ? [last] : [])])) {
      const joined = blockAt(stretch);
      if (joined?.type !== "paragraph" || !joined.content.some((item) => items.has(item))) continue;
      addTextsOf(joined, this.#textAt(stretch), this.#theme, this.#texts);
    }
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
        const pieces = blocks.map((block, index) => this.write(block, blocks[index + 1]));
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

const MAX_JOINED = 8;

const paragraphsIn = (nodes: readonly SourceNode[]): SourceStretch[] =>
  nodes.flatMap((node) => {
    if (node.type === "paragraph") return node;
    if (node.type === "wrapper") return paragraphsIn(node.content);
    return node.type === "table" ? node.cells.flatMap(paragraphsIn) : [];
  });

const hasBlocks = (node: SourceNode): boolean =>
  node.type === "wrapper" ? node.content.some(hasBlocks) : node.type !== "other";
