import type { XmlElement } from "../../model/read/xml";
import type { SourceHolder, SourceNode, SourceStretch } from "../../model/source";

/** Something to write, and where what it was made of stands in the file. */
export type TextPiece = Readonly<{ text: string; place?: SourceStretch | undefined }>;

type Holder = Pick<SourceHolder, "contentEnd" | "contentStart"> &
  Readonly<{ content: readonly (SourceNode | XmlElement)[] }>;

/**
 * What an element of `source` holds when `pieces` take the place of the records that were read from it. A
 * piece with a place stands there, one without behind the piece before it. Pieces that changed places lose
 * them, as few as possible. Of all else only `lost` goes, and wrappers whose records are all gone.
 */
export function placePieces(
  source: string,
  { contentStart, contentEnd, content }: Holder,
  pieces: readonly TextPiece[],
  lost: ReadonlySet<SourceStretch> = new Set(),
): string[] {
  const replaced = new Set([...lost, ...pieces.flatMap(({ place }) => place ?? [])]);
  const old: { place?: SourceStretch; text: string; isEnd: boolean }[] = [];
  let at = contentStart;
  const keepUpTo = (end: number, isEnd = false) => {
    if (at < end) old.push({ text: source.slice(at, end), isEnd });
    at = end;
  };
  const visit = (node: SourceNode | XmlElement) => {
    keepUpTo(node.start);
    if (node.type === "wrapper") {
      const isKept = !holds(node, isRecord) || holds(node, (one) => replaced.has(one));
      if (isKept) keepUpTo(node.contentStart);
      at = node.contentStart;
      node.content.forEach(visit);
      keepUpTo(isKept ? node.end : node.contentEnd, isKept);
    } else if ("name" in node && !replaced.has(node)) {
      keepUpTo(node.end, node.type === "other" && /(End|PrEx)$/.test(node.name));
    } else old.push({ place: node, text: "", isEnd: false });
    at = node.end;
  };
  content.forEach(visit);
  keepUpTo(contentEnd);

  const placed = findInFileOrder(pieces, new Set(old.map(({ place }) => place)));
  const rest = [...pieces];
  const written: string[] = [];
  const writeNew = () => {
    for (let last = rest.at(-1); last && placed.get(last.place) !== last; last = rest.at(-1)) {
      written.push(last.text);
      rest.pop();
    }
  };
  // Back to front, so that new pieces come behind all that ends there.
  for (const { place, text, isEnd } of old.reverse()) {
    const piece = placed.get(place);
    if (piece || isEnd) writeNew();
    written.push(piece?.text ?? text);
    if (piece) rest.pop();
  }
  writeNew();
  return written.reverse();
}

const isRecord = ({ type }: SourceNode) => type === "paragraph" || type === "table";

const holds = (node: SourceNode, isWanted: (node: SourceNode) => boolean): boolean =>
  node.type === "wrapper" ? node.content.some((one) => holds(one, isWanted)) : isWanted(node);

/** The most pieces with places `here` that can keep these when each must stand behind the one before. */
function findInFileOrder(
  pieces: readonly TextPiece[],
  here: ReadonlySet<SourceStretch | undefined>,
): ReadonlyMap<SourceStretch | undefined, TextPiece> {
  type Chain = Readonly<{ piece: TextPiece; start: number; before: Chain | undefined }>;
  // chains[n] is the chain of n + 1 pieces that ends earliest in the file.
  const chains: Chain[] = [];
  for (const piece of pieces) {
    const { place } = piece;
    if (!place || !here.has(place)) continue;
    const { start } = place;
    const length = chains.findLastIndex((chain) => chain.start < start) + 1;
    // Of several pieces with one place the first has it.
    if (chains[length]?.start === start) continue;
    chains[length] = { piece, start, before: chains[length - 1] };
  }
  const placed = new Map<SourceStretch | undefined, TextPiece>();
  for (let chain = chains.at(-1); chain; chain = chain.before) {
    placed.set(chain.piece.place, chain.piece);
  }
  return placed;
}
