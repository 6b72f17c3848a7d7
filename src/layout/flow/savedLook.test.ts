/*
 * Checks that a change of paragraph formatting survives saving: the flow blocks of the edited text
 * must equal those of the file written from it and read again. One generated document crosses four
 * styles with four kinds of own formatting, and each case lets an editor command, or a chain of
 * them, change it. The edited state then goes through `fromProseDoc`, `repackDocx`, `parseDocx`
 * and `toProseDoc`, and `look` reduces both sides to what is compared.
 */
import type { Node } from "prosemirror-model";
import { AllSelection, EditorState, TextSelection } from "prosemirror-state";
import { expect, test } from "vitest";
import { repackDocx } from "../../docx/save/repackDocx";
import { p, r, read } from "../../docx/save/savingFixture";
import type { EditorCommand } from "../../editor/schema/base/extension";
import {
  applyStyle,
  decreaseListLevel,
  generateTOC,
  increaseListLevel,
  toggleBulletList,
} from "../../editor/schema/commands";
import { removeList } from "../../editor/schema/paragraphs/listCommands";
import { splitBlockClearBorders } from "../../editor/schema/paragraphs/splitBlockClearBorders";
import { fromProseDoc } from "../../editor/state/convert/fromProseDoc";
import { resolverOf } from "../../editor/state/convert/styleResolver";
import { toProseDoc } from "../../editor/state/convert/toProseDoc";
import type { Document } from "../../model/document";
import { parseDocx } from "../../model/read/parseDocx";
import type { StyleDefinitions } from "../../model/styleDefinitions";
import { toFlowBlocks } from "./toFlowBlocks";

/**
 * The keys serve as `w:styleId`, as the style of the paragraphs and as the first test cases, so a
 * new entry adds one case and four paragraphs to the document of every case.
 */
const STYLES = {
  Normal: "",
  Title: '<w:keepNext/><w:pBdr><w:bottom w:val="single" w:sz="4"/></w:pBdr><w:jc w:val="center"/>',
  Chapter:
    '<w:numPr><w:numId w:val="1"/></w:numPr><w:spacing w:before="480"/><w:outlineLvl w:val="0"/>',
  Verse: '<w:tabs><w:tab w:val="left" w:pos="400"/></w:tabs><w:ind w:left="700" w:hanging="300"/>',
};
const FONT =
  '<w:docDefaults><w:rPrDefault><w:rPr><w:rFonts w:ascii="Georgia"/><w:sz w:val="28"/><w:kern w:val="20"/></w:rPr></w:rPrDefault></w:docDefaults>';

/** Performs the commands at the end of each paragraph, back to front. */
const inEach =
  (...commands: readonly EditorCommand[]): EditorCommand =>
  (state, dispatch) => {
    const { doc, tr } = state;
    // `tr` collects steps whose positions were reckoned in the unchanged `doc`. They still fit
    // because only paragraphs further behind have changed by then; from front to back, a split
    // would shift all that follow.
    for (const [index, { nodeSize }] of [...doc.children.entries()].reverse()) {
      // The last position inside the paragraph, before its closing token: the first one holds "a",
      // starts at 0 and has size 3, so this is 2.
      const end = doc.resolve(0).posAtIndex(index) + nodeSize - 1;
      // `here` moves on with each change, because the next command of a chain must see what the
      // one before has done, as when a level goes up and down again.
      let here = state.apply(state.tr.setSelection(TextSelection.create(doc, end)));
      for (const command of commands) {
        command(here, (change) => {
          for (const step of change.steps) tr.step(step);
          here = here.apply(change);
        });
      }
    }
    dispatch?.(tr);
    return true;
  };

type ChooseCommand = (styles: StyleDefinitions) => EditorCommand;

test.each<[string, ChooseCommand]>([
  ...Object.keys(STYLES).map((style): [string, ChooseCommand] => [
    `in the style ${style}`,
    (styles) => applyStyle(style, resolverOf(styles).resolveParagraphStyle(style)),
  ]),
  ["taken out of its list", () => removeList],
  ["in a table of contents", () => generateTOC],
  ["continued by Enter", () => inEach(splitBlockClearBorders)],
  ["in a list", () => toggleBulletList],
  ["on a lower level of its list", () => inEach(increaseListLevel)],
  ["back on its level", () => inEach(increaseListLevel, decreaseListLevel)],
])("text %s looks the same when opened again", async (_what, choose) => {
  const styles = Object.entries(STYLES).map(
    ([id, xml]) => `<w:style w:type="paragraph" w:styleId="${id}"><w:pPr>${xml}</w:pPr></w:style>`,
  );
  const levels = [
    ["", '<w:ind w:left="900" w:hanging="200"/>'],
    ['<w:ind w:left="500"/>', '<w:ind w:hanging="100"/>'],
  ].map((indents) =>
    indents.map(
      (indent, ilvl) =>
        `<w:lvl w:ilvl="${ilvl}"><w:lvlText w:val="%1"/><w:pPr>${indent}</w:pPr></w:lvl>`,
    ),
  );
  // `w:numId` is the index plus one: the style Chapter names 1, the first list, and one of the own
  // formattings below names 2, the second.
  const lists = levels.map(
    (ofList, index) =>
      `<w:abstractNum w:abstractNumId="${index}">${ofList.join("")}</w:abstractNum>` +
      `<w:num w:numId="${index + 1}"><w:abstractNumId w:val="${index}"/></w:num>`,
  );
  const ownFormatting = [
    "",
    '<w:numPr><w:numId w:val="2"/></w:numPr>',
    '<w:tabs><w:tab w:val="right" w:pos="900"/></w:tabs><w:jc w:val="right"/>',
    '<w:ind w:left="300"/>',
  ];
  const paragraphs = Object.keys(STYLES).flatMap((before) =>
    ownFormatting.map((own) => p(r("a"), `<w:pPr><w:pStyle w:val="${before}"/>${own}</w:pPr>`)),
  );
  const document = await read(paragraphs.join(""), {
    "word/styles.xml": `<w:styles>${FONT}${styles.join("")}</w:styles>`,
    "word/numbering.xml": `<w:numbering>${lists.join("")}</w:numbering>`,
  });

  const open = (one: Document) => toProseDoc(one, { styles: one.package.styles });
  const doc = open(document);
  // With everything selected, a command that works on the selection reaches all 16 paragraphs;
  // `inEach` sets a cursor in each instead.
  let state = EditorState.create({ doc, selection: new AllSelection(doc) });
  choose(document.package.styles!)(state, (tr) => {
    state = state.apply(tr);
  });
  const saved = await repackDocx(fromProseDoc(state.doc, document));
  const opened = await parseDocx(saved, { preloadFonts: false });
  // Each side is converted with the package it belongs to, so the styles and the numbering that
  // were saved are tested along with the text.
  expect(look(state.doc, document)).toEqual(look(open(opened), opened));
});

const look = (doc: Node, { package: parts }: Document) =>
  toFlowBlocks(doc, parts).map((block) => {
    if (block.kind !== "paragraph") return block.kind;
    // `listItem` and the positions are left out of the comparison; the other attributes, such as
    // the printed `listMarker`, have to agree.
    const { listItem, ...attrs } = block.attrs ?? {};
    const runs = block.runs.map(({ pmStart, pmEnd, ...run }) => run);
    return { ...attrs, runs };
  });
