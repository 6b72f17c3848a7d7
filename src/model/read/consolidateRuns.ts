/*
 * Shortens lists of runs in three steps: the list is cut into stretches at whatever is not a run,
 * the runs of a stretch are grouped while they can merge, and the contents of each group are
 * folded into one run. The input stays unchanged; joined runs, texts and rebuilt links are new
 * objects, and the optional trace is told what each was made from.
 */
import { formattingEquals } from "../formattingEquals";
import {
  type Hyperlink,
  isRun,
  type ParagraphContent,
  type Run,
  type RunContent,
} from "../paragraph";
import type { ReadingTrace } from "./readingContext";

/** Merges neighbouring runs that differ only in how the file split them, in links as well. */
export function consolidateParagraphContent(
  content: readonly ParagraphContent[],
  trace?: ReadingTrace,
): readonly ParagraphContent[] {
  if (content.length < 2) return content;
  return consolidateAmong(content, trace).map((item) => {
    if (item.type !== "hyperlink" || item.children.length < 2) return item;
    const link: Hyperlink = { ...item, children: consolidateAmong(item.children, trace) };
    trace?.join(link, [item]);
    return link;
  });
}

/** Consolidates each stretch of runs in `items` for itself. */
function consolidateAmong<Item extends ParagraphContent>(
  items: readonly (Item | Run)[],
  trace: ReadingTrace | undefined,
): (Item | Run)[] {
  const stretches: (readonly (Item | Run)[])[] = [];
  let runs: Run[] = [];
  for (const item of items) {
    if (isRun(item)) {
      runs.push(item);
      continue;
    }
    stretches.push(consolidateRuns(runs, trace), [item]);
    // This has to be a new array: `consolidateRuns` may hand back the very one it was given, and
    // emptying that would lose a run already in `stretches`.
    runs = [];
  }
  return [...stretches, consolidateRuns(runs, trace)].flat();
}

/** Of several runs, the empty ones go. */
function consolidateRuns(runs: readonly Run[], trace: ReadingTrace | undefined): readonly Run[] {
  // A lone run stays even when it is empty; empty ones are dropped only from two runs on.
  if (runs.length < 2) return runs;
  const groups: [Run, ...Run[]][] = [];
  for (const run of runs) {
    if (run.content.length === 0) continue;
    const group = groups.at(-1);
    // Comparing with the first run of the group is enough, as the merged run takes its formatting
    // from there.
    if (group && canMergeRun(group[0], run)) group.push(run);
    else groups.push([run]);
  }
  return groups.map((group) => mergeRuns(group, trace));
}

/**
 * A run with a tab, a break or a field character, or with property changes, therefore stays by
 * itself and also parts its neighbours.
 */
const canMergeRun = (first: Run, second: Run) =>
  [first, second].every((run) => run.content.every(isMergeableContent) && !run.propertyChanges) &&
  formattingEquals(first.formatting, second.formatting);

const isMergeableContent = ({ type }: RunContent) =>
  type === "text" || type === "softHyphen" || type === "noBreakHyphen";

function mergeRuns(runs: readonly [Run, ...Run[]], trace: ReadingTrace | undefined): Run {
  const [first] = runs;
  if (runs.length === 1) return first;
  const content = runs
    .map((run) => run.content)
    .reduce((before, behind) => mergeRunContent(before, behind, trace));
  const merged: Run = { ...first, content };
  trace?.join(merged, runs);
  return merged;
}

/** Joins the texts that meet between the two. */
function mergeRunContent(
  first: readonly RunContent[],
  second: readonly RunContent[],
  trace: ReadingTrace | undefined,
): readonly RunContent[] {
  // Only the items at the seam can join: "ab" and "cd" become "abcd", while a soft hyphen on
  // either side leaves both lists as they are.
  const [end] = first.slice(-1);
  const [start, ...rest] = second;
  if (end?.type !== "text" || start?.type !== "text") return [...first, ...second];
  const joined: RunContent = { type: "text", text: end.text + start.text };
  // The flag of either side holds for the joined text, so a space kept in one of them is not lost.
  const preserveSpace = end.preserveSpace ?? start.preserveSpace;
  const text = preserveSpace ? { ...joined, preserveSpace } : joined;
  trace?.join(text, [end, start]);
  return [...first.slice(0, -1), text, ...rest];
}
