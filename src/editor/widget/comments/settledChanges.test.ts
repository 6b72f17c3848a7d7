import type { Node, NodeType } from "prosemirror-model";
import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import { repackDocx } from "../../../docx/save/repackDocx";
import { p, read } from "../../../docx/save/savingFixture";
import type { Document } from "../../../model/document";
import { parseDocx } from "../../../model/read/parseDocx";
import { singletonManager } from "../../schema/schema";
import { acceptChange, rejectChange } from "../../state/changes/resolveChange";
import { fromProseDoc } from "../../state/convert/fromProseDoc";
import { toProseDoc } from "../../state/convert/toProseDoc";
import { extractTrackedChanges } from "./extractTrackedChanges";

// Files in which several people changed the same text, drawn at random.

const CHANGES = ["ins", "moveTo", "del", "moveFrom"] as const;
type Change = (typeof CHANGES)[number];
/** Rows and columns are never moved. */
const WHOLE = ["ins", "del"] as const;

/** What stands in a file, and what is left of it when all changes are accepted or rejected. */
type Piece = Readonly<{ xml: string; accepted: string; rejected: string }>;

const same = (text: string, xml = ""): Piece => ({ xml, accepted: text, rejected: text });

const join = (...pieces: readonly Piece[]): Piece => ({
  xml: pieces.map(({ xml }) => xml).join(""),
  accepted: pieces.map(({ accepted }) => accepted).join(""),
  rejected: pieces.map(({ rejected }) => rejected).join(""),
});

/** `xml` is what the change makes of the piece in the file. */
const change = ({ accepted, rejected }: Piece, name: Change, xml: string): Piece => ({
  xml,
  accepted: name === "del" || name === "moveFrom" ? "" : accepted,
  rejected: name === "ins" || name === "moveTo" ? "" : rejected,
});

/** The same numbers for the same seed. */
function createChance(seed: number) {
  let state = seed;
  const share = () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
  const pick = <Item>(items: readonly Item[]): Item => items[Math.floor(share() * items.length)]!;
  return { share, pick };
}

function drawBody(seed: number): Piece {
  const { share, pick } = createChance(seed);
  let count = 0;
  const element = (name: string, content = "") =>
    `<w:${name} w:id="${count++}" w:author="${pick(["Ann", "Ben"])}">${content}</w:${name}>`;
  const drawText = (depth = 0): Piece => {
    if (share() < 0.4 || depth === 3) {
      const word = `word${count++} `;
      return same(word, `<w:r><w:t xml:space="preserve">${word}</w:t></w:r>`);
    }
    const text = join(...pick([[0], [0], [0, 0], [0, 0, 0]]).map(() => drawText(depth + 1)));
    if (share() < 0.1) {
      return { ...text, xml: `<w:sdt><w:sdtContent>${text.xml}</w:sdtContent></w:sdt>` };
    }
    const name = pick(CHANGES);
    return change(text, name, element(name, text.xml));
  };
  /** Something with changes that stand in its properties. */
  const drawWhole = (whole: Piece, names: readonly Change[], wrap: (changes: string) => string) =>
    names.reduce((piece, name) => change(piece, name, piece.xml), {
      ...whole,
      xml: wrap(names.map((name) => element(name)).join("")),
    });
  const drawParagraph = (): Piece => {
    const text = join(...pick([[], [0], [0, 0], [0, 0, 0]]).map(() => drawText()));
    const names = CHANGES.filter(() => share() < 0.2);
    const end = drawWhole(same("¶"), names, (changes) =>
      p(text.xml, `<w:pPr><w:rPr>${changes}</w:rPr></w:pPr>`),
    );
    return join({ ...text, xml: "" }, end);
  };
  const drawTable = (): Piece => {
    const columns = [0, 0.4, 0.4].map((chance) => (share() < chance ? [pick(WHOLE)] : []));
    const drawCell = (names: readonly Change[]) => {
      const text = drawText(1);
      return drawWhole(join(text, same("|")), names, (changes) => {
        const ofCell = changes
          .replace(/(<\/?w:)ins/g, "$1cellIns")
          .replace(/(<\/?w:)del/g, "$1cellDel");
        return `<w:tc><w:tcPr>${ofCell}</w:tcPr>${p(text.xml)}</w:tc>`;
      });
    };
    const drawRow = () => {
      const cells = join(...columns.map(drawCell));
      const names = WHOLE.filter(() => share() < 0.2);
      return drawWhole(
        join(cells, same("/")),
        names,
        (changes) => `<w:tr><w:trPr>${changes}</w:trPr>${cells.xml}</w:tr>`,
      );
    };
    const rows = join(drawRow(), drawRow());
    return { ...rows, xml: `<w:tbl>${rows.xml}</w:tbl>` };
  };
  const plain = same("¶", p(""));
  return join(drawParagraph(), drawParagraph(), drawParagraph(), plain, drawTable(), plain);
}

/** The text as the pieces have it: a cell holds one paragraph. */
const textOf = ({ type, isTextblock, textContent, children }: Node): string =>
  isTextblock ? textContent : children.map((child) => textOf(child) + endOf(child, type)).join("");

const endOf = ({ type }: Node, parent: NodeType) =>
  ({ tableRow: "/", tableCell: "|", paragraph: parent.name === "doc" ? "¶" : "" })[type.name] ?? "";

const open = (document: Document) =>
  EditorState.create({ doc: toProseDoc(document), plugins: [...singletonManager.getPlugins()] });

const save = async ({ doc }: EditorState, document: Document) =>
  parseDocx(await repackDocx(fromProseDoc(doc, document)), { preloadFonts: false });

test.each([
  ["accepted", acceptChange],
  ["rejected", rejectChange],
] as const)(
  "changes %s one by one leave what they mean, also when saved between",
  async (outcome, settle) => {
    for (let seed = 0; seed < 25; seed++) {
      const { share, pick } = createChance(seed);
      const body = drawBody(seed);
      let document = await read(body.xml);
      let state = open(document);
      for (let left = extractTrackedChanges(state.doc); left.length > 0; ) {
        const { from, to, type } = pick(left);
        settle(
          from,
          to,
          type,
        )(state, (tr) => {
          state = state.apply(tr);
        });
        if (share() < 0.2) {
          document = await save(state, document);
          state = open(document);
        }
        const before = left;
        left = extractTrackedChanges(state.doc);
        expect(left, `file ${seed}`).not.toEqual(before);
      }
      const saved = open(await save(state, document));
      const expected = { text: body[outcome], left: [] };
      for (const { doc } of [state, saved]) {
        const settled = { text: textOf(doc), left: extractTrackedChanges(doc) };
        expect(settled, `file ${seed}: ${body.xml}`).toEqual(expected);
      }
    }
  },
);
