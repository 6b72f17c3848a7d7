/*
 * Holds the moves from which the random author's next one is drawn by name, so adding or removing
 * one changes the run of a seed. An action that edits does so twice, with real input through
 * `desk` and as a prediction in `draft`, and the caller compares the two afterwards. Where the
 * place found does not suit, an action returns without an edit. Where the resulting structure is
 * not predicted, `acceptStructure` compares the letters and takes the rest from the page. Actions
 * that lose track of the caret set the selection to null.
 */
import { toProseDoc } from "../../src/editor/state/convert/toProseDoc";
import { parseDocx } from "../../src/model/read/parseDocx";
import { type Author, isPlain } from "./Author";
import { compareTexts } from "./compareTexts";
import { drawText } from "./drawText";
import { readReplaceable, replaceSelected, selectStretch, selectWord } from "./selecting";

/**
 * The words of its cells, run together, must be those that `pasteTable` hands to `paste`; the
 * fourth cell is empty.
 */
const TABLE = "<table><tr><td>one<td>two<tr><td>three<td></table>";
const PICTURE =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAUAAAAFCAYAAACNbyblAAAAHElEQVQI12P4//8/w38GIAXDIBKE0DHxgljNBAAO9TXL0Y4OHwAAAABJRU5ErkJggg==";

/**
 * ¹, ² and ³ lie apart from ⁴ to ⁹ in Unicode, so a single range would not cover them.
 */
const NOTE = /[⁰¹²³⁴-⁹]/;

type Action = (author: Author) => Promise<void>;

/** What an author does, if it can be done where he is. */
export const actions = {
  async write(author) {
    await author.goSomewhere();
    await author.type(author.chance.words(12));
  },

  // Types at the caret that the action before has left, perhaps after turning to a page where it
  // is out of view.
  async writeOn(author) {
    if (!author.draft.selection) return;
    await author.lookAround();
    await author.type(author.chance.words(12));
  },

  async correctLetters(author) {
    await author.goSomewhere();
    await author.type(`${author.chance.words(3)}teh`);
    // Two letters of "teh" go, and "he " behind the remaining "t" makes "the ".
    await author.desk.press("Backspace", 2);
    author.draft.eraseBefore(2);
    await author.type("he ");
  },

  async takeBackWord(author) {
    await author.goSomewhere();
    await author.type(" one two");
    await author.desk.press("Control+Backspace");
    author.draft.eraseBefore("two".length);
    await author.type("three ");
  },

  async startParagraphs(author) {
    await author.goSomewhere();
    // The empty words in the middle make the next Enter fall into an empty paragraph, which ends a
    // list if there is one.
    for (const words of [author.chance.words(5), "", author.chance.words(5)]) {
      await author.startParagraph();
      await author.type(words);
    }
  },

  async joinParagraphs(author) {
    const { desk, draft } = author;
    const start = draft.startOfParagraph(await author.goSomewhere());
    // Goes on only at a plain paragraph directly behind another one: two positions before its text
    // lies the line end of that one.
    if (!/^\n¶[^⟦]/.test(draft.text.slice(start - 2))) return; // the caret would go into the control
    await author.goByArrows(start);
    await desk.press("Backspace");
    // The draft still holds both paragraphs here, so equal texts mean that the first key press
    // joined nothing. The draft may change only after this comparison.
    const isOnlyIndentGone = (await desk.readText()) === draft.text;
    if (isOnlyIndentGone) await desk.press("Backspace");
    draft.eraseBefore("\n¶".length);
    await author.type(" ");
  },

  async joinNextParagraph(author) {
    const { desk, draft } = author;
    const end = draft.text.indexOf("\n", await author.goSomewhere());
    if (!/^[^⟧]\n¶/.test(draft.text.slice(end - 1))) return; // or stay in it
    await author.goByArrows(end);
    await desk.press("Delete");
    // Selecting the line end with the next sign lets the draft settle which sign stays:
    // `②ab\n¶next` becomes `②abnext`, but behind an empty item `②\n¶next` becomes `¶next`.
    draft.select(end, end + 2);
    draft.eraseSelected();
    await author.type(" ");
  },

  async breakLine(author) {
    await author.goSomewhere();
    await author.desk.press("Shift+Enter");
    author.draft.insert("↵");
    await author.type(author.chance.words(3));
  },

  async replaceWord(author) {
    if (await selectWord(author)) await author.type("word");
  },

  // The result type is spelled out because the body reads `actions`, whose own type is inferred
  // from these methods.
  async suggestWords(author): Promise<void> {
    await author.desk.trackChanges(true);
    const { write, correctLetters, takeBackWord, startParagraphs, breakLine } = actions;
    // These delete nothing but letters they have just typed. Other words would be struck out and
    // stay in the text, which `eraseBefore` does not allow for.
    const kinds = [write, correctLetters, takeBackWord, startParagraphs, breakLine];
    await author.chance.pick(kinds)(author);
    await author.desk.trackChanges(false);
  },

  /** Struck out, the word stays in the text. */
  async suggestDeletion(author) {
    const word = await selectWord(author);
    // A word that was itself a tracked insertion would vanish instead of being struck out, and the
    // draft, which keeps its text here, would no longer match.
    if (!word || (await author.desk.hasChange("insertion", word))) return;
    await author.desk.trackChanges(true);
    await author.desk.press(author.chance.pick(["Delete", "Backspace"]));
    await author.desk.trackChanges(false);
    author.draft.selection = null;
  },

  async format(author) {
    const word = await selectWord(author);
    if (!word) return;
    const [key, look] = author.chance.pick([
      ["Control+b", "isBold"],
      ["Control+i", "isItalic"],
    ] as const);
    // Gathers the different looks of the painted runs that overlap the word. For a word from 5 to
    // 9, a bold run from 0 to 6 and a plain one from 6 to 12 give "true,false".
    const readLooks = async () => {
      const runs = await author.desk.readPainted();
      const looks = runs
        .filter(({ start, end }) => start < word.end && end > word.start)
        .map((run) => run[look]);
      return [...new Set(looks)].join();
    };
    const before = await readLooks();
    await author.desk.press(key);
    const after = await readLooks();
    // A mixed word may turn out either way, but it must change and be uniform afterwards. A word
    // without a painted run gives an empty text twice and fails too.
    if (after === before || after.includes(",")) {
      throw new Error(`${key}: ${look} was ${before}, and is ${after}`);
    }
    author.draft.selection = null;
  },

  async replaceStretch(author) {
    await selectStretch(author);
    await replaceSelected(author);
  },

  async replaceByMouse(author) {
    const from = await author.goSomewhere();
    // The wheel turns by -1000 up to 2000, so the end can lie before the start. It is looked up in
    // the callback, when the pages have rolled; a point found earlier would lie on other text.
    await author.desk.drag(author.chance.share() * 3000 - 1000, async () => {
      const place = await author.findPlace();
      author.desk.note(`drags from ${from} to ${place.pos}`);
      return place;
    });
    await replaceSelected(author);
  },

  async moveStretch(author) {
    await selectStretch(author);
    const selected = await readReplaceable(author);
    if (!selected) return;
    const words = author.draft.text.slice(selected.start, selected.end);
    if (NOTE.test(words)) return; // a copied note gets a number of its own
    if (await author.desk.hasChange("deletion", selected)) return; // which a copy leaves out
    // Must be asked before the cut, which collapses the selection that this looks at.
    const isWhole = author.draft.hasWholeParagraphs();
    if (author.chance.share() < 0.5) {
      await author.eraseSelected("Control+x");
      if (isWhole) await author.acceptStructure();
    } else await author.desk.press("Control+c");
    const pos = await author.goSomewhere();
    const [start, end] = [author.draft.startOfParagraph(pos), author.draft.text.indexOf("\n", pos)];
    // Paragraphs do not part a line from the deleted words in it, which can begin in the one before.
    const line = { start: Math.max(start - 3, 0), end };
    if (isWhole && (await author.desk.hasChange("deletion", line))) return;
    const isInList = author.draft.levelAt(pos) > 0;
    await paste(author, words);
    if (isWhole || isInList) await author.acceptStructure(); // what follows stays an item
  },

  async pasteFromOutside(author) {
    // The third entry is what the draft gains. The first paragraph runs on in the one at the
    // caret, so only the second brings a sign.
    const [type, content, words] = author.chance.pick([
      ["text/plain", "One\nTwo three", "One\n¶Two three"],
      ["text/html", "<p>One</p><p>Two <b>three</b></p>", "One\n¶Two three"],
      ["text/html", "One <i>two</i>", "One two"],
      ["text/html", `<img src="${PICTURE}">`, "▣"],
    ] as const);
    const pos = await author.goSomewhere();
    await author.desk.copyOutside(type, content);
    const isInList = author.draft.levelAt(pos) > 0;
    await paste(author, words);
    // Words typed now must land behind the picture; if it were still selected, they would replace
    // it.
    if (words === "▣") await author.type("and ");
    if (isInList) await author.acceptStructure(); // plain text becomes items, paragraphs stay such
  },

  async pasteTable(author) {
    const pos = await author.goSomewhere();
    if (author.draft.isInTable(pos)) return; // there the cells would replace others
    await author.desk.copyOutside("text/html", TABLE);
    // The draft gets the letters alone; the signs of the table come from the page in the next
    // step.
    await paste(author, "onetwothree");
    await author.acceptStructure();
  },

  async writeInCells(author) {
    const { desk, draft } = author;
    const cell = await author.lookFor((run) => isPlain(run) && draft.isInTable(run.start));
    if (!cell) return;
    await author.goTo(cell);
    await author.type("cell ");
    await desk.press("Tab");
    draft.goToNextCell();
    await author.type("next ");
  },

  async continueList(author) {
    const { desk, draft } = author;
    const item = await author.lookFor((run) => Boolean(run.text) && draft.levelAt(run.start) > 0);
    if (!item || draft.isInTable(item.pos)) return; // where Tab goes to the next cell
    const pos = await author.goTo(item);
    await author.goByArrows(draft.text.indexOf("\n", pos));
    await author.startParagraph();
    if (draft.levelAt(draft.caret) === 0) return; // it was a title
    // From an item at level 1 this goes to 2, 3 and back to 2, all in one item. From the second
    // key on the caret is behind words, where Tab must still move the item.
    for (const [key, step] of [
      ["Tab", 1],
      ["Tab", 1],
      ["Shift+Tab", -1],
    ] as const) {
      await desk.press(key);
      draft.setLevel(draft.levelAt(draft.caret) + step);
      await author.type("item ");
    }
    // The first Enter makes an empty item, and the second one, pressed in it, ends the list.
    await author.startParagraph();
    await author.startParagraph();
    await author.type("behind the list ");
  },

  async deletePicture(author) {
    const { draft } = author;
    const picture = await author.lookFor(({ start }) => draft.text.charAt(start) === "▣");
    if (!picture) return;
    const pos = await author.goTo(picture);
    await author.desk.press(author.chance.pick(["Delete", "Backspace"]));
    // The draft knows only the caret before the picture, so its one position is selected here to
    // be taken out.
    draft.select(pos, pos + 1);
    draft.insert("");
  },

  async save({ desk, draft }) {
    // Reads the saved file back and draws it as the page's text is drawn, so a difference means
    // that saving or reading has changed something.
    const saved = await parseDocx(await desk.save(), { preloadFonts: false });
    const text = drawText(toProseDoc(saved, { styles: saved.package.styles }));
    if (text !== draft.text) throw new Error(`Saved otherwise. ${compareTexts(draft.text, text)}`);
  },

  async undo(author) {
    const { chance, draft, past } = author;
    if (past.length === 0) return;
    // With A and B remembered and C as the text, 1 step leads to B and 2 lead to A.
    const steps = chance.count(past.length);
    const [latest, earlier = ""] = [draft.text, past.at(-steps)];
    const count = await pressUntil(author, "Control+z", earlier);
    draft.selection = null;
    if (chance.share() < 0.5) {
      // Redo must bring the latest text back within as many key presses as undo took.
      await pressUntil(author, "Control+y", latest, count);
    } else {
      draft.text = earlier;
      // Drops the text that is now current and those after it: going back to B leaves only A.
      author.past = past.slice(0, -steps);
    }
  },
} satisfies Record<string, Action>;

async function paste({ desk, draft }: Author, words: string): Promise<void> {
  await desk.press("Control+v");
  draft.insert(words);
}

/**
 * Looks at the text after each key press, since one action can take several undo steps, and
 * returns how many presses it took. Without a match within `most` it throws.
 */
async function pressUntil({ desk }: Author, key: string, text: string, most = 40) {
  let found = "";
  for (let count = 1; count <= most; count++) {
    await desk.press(key);
    found = await desk.readText();
    if (found === text) return count;
  }
  throw new Error(`${key} does not bring back the text. ${compareTexts(text, found)}`);
}
