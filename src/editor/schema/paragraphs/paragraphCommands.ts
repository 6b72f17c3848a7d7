/*
 * Builds the commands that change the attributes of the selected paragraphs. Apart from
 * generateTOC they end in changeSelectedParagraphs, either with fixed values through
 * setParagraphAttr and setParagraphAttrsCmd, or with a function that works out the new values from
 * a paragraph's present ones. Indents and tab stops that come to nothing are stored as null rather
 * than as 0 or an empty list. The collected factories are registered as commands by the paragraph
 * extension.
 */
import type { TabStop } from "../../../model/formatting";
import type { CommandFactory, EditorCommand } from "../base/extension";
import type { ParagraphAttrs } from "../base/nodeAttrs";
import { changeSelectedParagraphs, cursorParagraphAttrs } from "../base/selectedParagraphs";
import { generateTOC } from "./generateTOC";
import { isListItem } from "./listItems";

export const setParagraphAttr = <Name extends keyof ParagraphAttrs>(
  name: Name,
  value: ParagraphAttrs[Name],
) => changeSelectedParagraphs(() => ({ [name]: value }));

export const setParagraphAttrsCmd = (attrs: Partial<ParagraphAttrs>) =>
  changeSelectedParagraphs(() => attrs);

const makeSetAlignment = (alignment: string) => setParagraphAttr("alignment", alignment);

const makeSetLineSpacing = (lineSpacing: number, lineSpacingRule = "auto") =>
  setParagraphAttrsCmd({ lineSpacing, lineSpacingRule });

const DEFAULT_INDENT_TWIPS = 720;

/**
 * Adds to the indent a paragraph has itself, so selected paragraphs with 0 and 720 become 720 and
 * 1440 and keep their distance.
 */
const makeIncreaseIndent = (amount = DEFAULT_INDENT_TWIPS) =>
  changeSelectedParagraphs(({ indentLeft }) => ({ indentLeft: (indentLeft ?? 0) + amount }));

/**
 * The result stops at the margin: 1080 becomes 360, and a second call gives -360, which is stored
 * as null.
 */
const makeDecreaseIndent = (amount = DEFAULT_INDENT_TWIPS) =>
  changeSelectedParagraphs(({ indentLeft }) => ({
    indentLeft: aboveZero((indentLeft ?? 0) - amount),
  }));

/** An item without an indent would have that of its list. */
const ownIndent = (attrs: ParagraphAttrs, twips: number) =>
  isListItem(attrs) ? Math.max(twips, 0) : aboveZero(twips);

const aboveZero = (twips: number) => (twips > 0 ? twips : null);

/** All selected paragraphs get the tab stops of the first, changed. */
const changeTabs =
  (change: (tabs: readonly TabStop[]) => readonly TabStop[]): EditorCommand =>
  (state, dispatch) => {
    // Without paragraph attributes at the cursor the command returns false and dispatches nothing.
    const attrs = cursorParagraphAttrs(state);
    return attrs !== null && setTabs(change(attrs.tabs ?? []))(state, dispatch);
  };

const setTabs = (tabs: readonly TabStop[]) =>
  setParagraphAttr("tabs", tabs.length > 0 ? tabs : null);

const without = (tabs: readonly TabStop[], position: number) =>
  tabs.filter((tab) => tab.position !== position);

/**
 * A stop at the same position is replaced, not doubled. The sort works on the new array, so the
 * tab stops held by the document stay untouched.
 */
const addTabStop = (position: number, alignment = "left", leader = "none") =>
  changeTabs((tabs) =>
    [...without(tabs, position), { position, alignment, leader }].sort(
      (a, b) => a.position - b.position,
    ),
  );

const removeTabStop = (position: number) => changeTabs((tabs) => without(tabs, position));

export const paragraphCommands = {
  setAlignment: makeSetAlignment,
  alignLeft: () => makeSetAlignment("left"),
  alignCenter: () => makeSetAlignment("center"),
  alignRight: () => makeSetAlignment("right"),
  alignJustify: () => makeSetAlignment("both"),
  setLineSpacing: makeSetLineSpacing,
  singleSpacing: () => makeSetLineSpacing(240),
  oneAndHalfSpacing: () => makeSetLineSpacing(360),
  doubleSpacing: () => makeSetLineSpacing(480),
  setSpaceBefore: (twips: number) => setParagraphAttr("spaceBefore", twips),
  setSpaceAfter: (twips: number) => setParagraphAttr("spaceAfter", twips),
  increaseIndent: makeIncreaseIndent,
  decreaseIndent: makeDecreaseIndent,
  // Given 0, a list item stores 0 and so overrides the indent of its list, while another paragraph
  // stores null.
  setIndentLeft: (twips: number) =>
    changeSelectedParagraphs((attrs) => ({ indentLeft: ownIndent(attrs, twips) })),
  setIndentRight: (twips: number) => setParagraphAttr("indentRight", aboveZero(twips)),
  // The flag is written with the indent on each call, so leaving it out turns an earlier hanging
  // indent into a first-line one.
  setIndentFirstLine: (twips: number, hangingIndent = false) =>
    changeSelectedParagraphs((attrs) => ({
      indentFirstLine: ownIndent(attrs, twips),
      hangingIndent,
    })),
  clearStyle: () => setParagraphAttr("styleId", null),
  insertSectionBreak: (type: ParagraphAttrs["sectionBreakType"]) =>
    setParagraphAttr("sectionBreakType", type),
  // The type and the properties go together, so that no section properties stay behind on a
  // paragraph that ends no section.
  removeSectionBreak: () =>
    setParagraphAttrsCmd({ sectionBreakType: null, sectionProperties: null }),
  // generateTOC is itself the command, so the factory hands it over uncalled.
  generateTOC: () => generateTOC,
  setTabs,
  addTabStop,
  removeTabStop,
} satisfies Record<string, CommandFactory>;
