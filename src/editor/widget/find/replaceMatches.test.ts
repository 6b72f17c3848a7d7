import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import type { Paragraph } from "../../../model/paragraph";
import { createSuggestionModePlugin } from "../../state/changes/suggestionModePlugin";
import { fromProseDoc } from "../../state/convert/fromProseDoc";
import { documentOf, para, run, show, table } from "../../state/convert/testModel";
import { toProseDoc } from "../../state/convert/toProseDoc";
import { findInDocument } from "../../ui/find/findInDocument";
import { replaceMatches } from "./replaceMatches";
import { TextPlaces } from "./TextPlaces";

const text = (value: string) => ({ type: "text" as const, text: value });

/** What a document says after "bell" was replaced everywhere. */
function replaceIn(
  content: readonly Paragraph[],
  replacement: string,
  isTracked = false,
): string[] {
  const document = documentOf([table(["bell"]), ...content]);
  const doc = toProseDoc(document);
  const places = new TextPlaces(doc, document);
  const options = { matchCase: false, matchWholeWord: false };
  const matches = findInDocument(document, "bell", options).map((match) => places.locate(match));
  const state = EditorState.create({
    doc,
    plugins: [createSuggestionModePlugin(isTracked, "Ann")],
  });
  const after = state.apply(replaceMatches(state, matches, replacement)).doc;
  return fromProseDoc(after, document).package.document.content.flatMap((block) =>
    block.type === "paragraph" ? show(block).replace(/\d{9,}/g, "N") : [],
  );
}

test.each([
  ["twice in a paragraph", para("A bell, a bell."), "A gong, a gong."],
  ["like its first letter", para("a ", run("be", { bold: true }), "ll"), "a  {bold:true}gong"],
  [
    "around a note",
    para(run([text("be"), { type: "footnoteRef", id: 7 }, text("ll s")])),
    "gong <footnoteRef> s",
  ],
  [
    "behind a page break",
    para(run([text("a"), { type: "break", breakType: "page" }, text("bell")])),
    "a<break> gong",
  ],
  [
    "behind hyphens",
    para(run([text("x"), { type: "noBreakHyphen" }, text("y\u2011bell")])),
    "x<noBreakHyphen>y\u2011gong",
  ],
  ["beside a tab", para(run([{ type: "tab" }, text("bell")])), "<tab> gong"],
])("%s", (_where, paragraph, expected) => {
  expect(replaceIn([para(), paragraph, para("last bell")], "gong")).toEqual([
    "",
    expected,
    "last gong",
  ]);
});

test("nothing at all can take the place of words", () => {
  expect(replaceIn([para("a bell rings")], "")).toEqual(["a  rings"]);
});

test("while changes are tracked, the old words stay beside the new ones", () => {
  expect(replaceIn([para("a bell rings")], "gong", true)).toEqual([
    "a  deletion N(bell) insertion N(gong)  rings",
  ]);
});
