import { commonEnds } from "../../model/commonStretches";
import type { Run, RunContent } from "../../model/paragraph";
import { parseRunContents } from "../../model/read/parseRun";
import { rememberPredecessor } from "../../model/source";
import { readElement, runsIn } from "./elementParts";

/** A run to write, if there is one, and the text to write behind it. */
export type RunPart = Readonly<{ run?: Run; behind: string }>;

type PartInFile = Readonly<{ run: Run; text: string; behind: string }>;

/**
 * A run that is several in the file. Programs cut runs where nothing shows, such as between languages,
 * and the reader joins them. What an edit made of it is cut again where the file does.
 */
export class MergedRun {
  readonly parts: readonly PartInFile[];
  readonly #run: Run;
  /** How far in its text the pieces already written reach. */
  #end = 0;
  /** How many parts have had what stands behind them written. */
  #passed = 0;

  private constructor(run: Run, parts: readonly PartInFile[]) {
    this.#run = run;
    this.parts = parts;
  }

  /** Null when the run is one in the file too, or stands there in several elements. */
  static read(run: Run, inFile: string): MergedRun | null {
    const text = `<_>${inFile}</_>`;
    const root = readElement(text);
    const elements = runsIn(root);
    const [first, ...others] = elements;
    if (!first || (others.length === 0 && first.parent === root)) return null;
    const parts = elements.map((element, index): PartInFile => {
      const next = others[index];
      return {
        run: { ...run, content: parseRunContents(element, {}) },
        text: text.slice(element.start, element.end),
        behind: next?.parent === element.parent ? text.slice(element.end, next.start) : "",
      };
    });
    const isWhole = spell(parts.flatMap((part) => part.run.content)) === spell(run.content);
    return isWhole ? new MergedRun(run, parts) : null;
  }

  /** `run` is what an edit made of this one or, where the author has cut it, the next piece of that. */
  cut(run: Run): readonly RunPart[] {
    const [old, text] = [spell(this.#run.content), spell(run.content)];
    const { offset, head, tail } = compare(old, text, this.#end);
    this.#end = tail > 0 ? old.length : offset + head;
    const placeNow = (place: number) =>
      place >= old.length - tail
        ? text.length - (old.length - place)
        : Math.min(Math.max(place - offset, 0), head);
    const isRestyled =
      run.formatting !== this.#run.formatting || run.propertyChanges !== this.#run.propertyChanges;

    let placeBefore = 0;
    let from = 0;
    return this.parts.map((part, index): RunPart => {
      const partText = spell(part.run.content);
      placeBefore += partText.length;
      const isLast = index === this.parts.length - 1;
      const to = isLast ? text.length : Math.max(from, placeNow(placeBefore));
      const isSame = !isRestyled && text.slice(from, to) === partText;
      const piece = isSame ? part.run : { ...run, content: sliceContent(run.content, from, to) };
      if (!isSame) rememberPredecessor(piece, part.run);
      const isPassed = index === this.#passed && placeBefore <= this.#end;
      if (isPassed) this.#passed++;
      const written = { behind: isPassed ? part.behind : "" };
      const isEmpty = from === to && !(isSame && isPassed);
      from = to;
      return isEmpty ? written : { ...written, run: piece };
    });
  }
}

/** How much of `text` stands in `old` from `offset` on, and how much more at the end of both. */
function compare(old: string, text: string, start: number) {
  const cut = old.indexOf(text, start);
  if (cut >= 0) return { offset: cut, head: text.length, tail: 0 };
  const ends = commonEnds(old.slice(start), text);
  return { offset: start, head: ends.start, tail: ends.end };
}

/** One character for each thing that can stand in a merged run. */
const spell = (content: readonly RunContent[]): string =>
  content.map((item) => (item.type === "text" ? item.text : "\0")).join("");

function sliceContent(content: readonly RunContent[], from: number, to: number): RunContent[] {
  let at = 0;
  return content.flatMap((item) => {
    const start = at;
    at += item.type === "text" ? item.text.length : 1;
    if (at <= from || start >= to) return [];
    if (item.type !== "text") return item;
    return { ...item, text: item.text.slice(Math.max(from - start, 0), to - start) };
  });
}
