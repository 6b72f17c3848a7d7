import { joinTexts } from "./keptText";
import type {
  Hyperlink,
  InlineSdt,
  ParagraphContent,
  Run,
  RunContent,
  SimpleField,
  TrackedChange,
} from "./paragraph";
import { updateRecord } from "./updateRecord";

export type Control = InlineSdt | SimpleField;

type Place = Readonly<{
  /** Only in controls that were opened. */
  control?: Control;
  link?: Hyperlink;
  change?: TrackedChange;
}>;

/** What stands in a paragraph or in a run. */
export type Thing = ParagraphContent | RunContent;

/**
 * One smallest thing of a paragraph's content, with the run, link and tracked change in which it
 * stands. Taken apart into strands, content can be edited in the middle and put together again.
 */
export type Strand = Place &
  (
    | Readonly<{ run: Run; thing: RunContent }>
    | Readonly<{ run?: undefined; thing: ParagraphContent }>
  );

/** Fields and content controls are one strand each, unless `isOpened` says otherwise. */
export function takeApart(
  items: readonly ParagraphContent[],
  place: Place = {},
  isOpened: (control: Control) => boolean = () => false,
): Strand[] {
  const strandsIn = (item: ParagraphContent): Strand[] => {
    switch (item.type) {
      case "run":
        return item.content.map((thing) => ({ ...place, run: item, thing }));
      case "hyperlink":
        return takeApart(item.children, { ...place, link: item }, isOpened);
      case "insertion":
      case "deletion":
      case "moveFrom":
      case "moveTo":
        return takeApart(item.content, { ...place, change: item }, isOpened);
      case "simpleField":
      case "inlineSdt":
        if (!isOpened(item)) return [];
        return takeApart(item.content, { ...place, control: item }, isOpened);
      default:
        return [];
    }
  };
  return items.flatMap((item) => {
    const strands = strandsIn(item);
    // An empty run or link is a thing of its own.
    return strands.length > 0 ? strands : { ...place, thing: item };
  });
}

/**
 * The content that the strands make up. Neighbours from the same run, link or change stand in it
 * together, and one that is complete again is the very record that it was.
 */
export const putTogether = (strands: readonly Strand[]): ParagraphContent[] =>
  groupBy(strands, ({ change }) => change).flatMap(([change, changed]) => {
    const items = groupBy(changed, ({ link }) => link).flatMap(([link, linked]) => {
      const runs = putRunsTogether(linked);
      return link ? updateRecord(link, { children: runs.filter(isLinkChild) }) : runs;
    });
    if (!change) return items;
    const content = items.filter((item) => item.type === "run" || item.type === "hyperlink");
    return updateRecord(change, { content });
  });

const isLinkChild = (item: ParagraphContent): item is Hyperlink["children"][number] =>
  item.type === "run" || item.type === "bookmarkStart" || item.type === "bookmarkEnd";

const putRunsTogether = (strands: readonly Strand[]): ParagraphContent[] =>
  groupBy(strands, ({ run }) => run).flatMap(([run, group]) => {
    if (!run) return group.flatMap((strand) => (strand.run ? [] : strand.thing));
    const content: RunContent[] = [];
    for (const thing of group.flatMap((strand) => (strand.run ? strand.thing : []))) {
      // Texts that meet become one.
      const last = content.at(-1);
      if (last?.type === "text" && thing.type === "text")
        content.splice(-1, 1, joinTexts(last, thing));
      else content.push(thing);
    }
    return updateRecord(run, { content });
  });

/** Neighbours with the same key. */
export function groupBy<Item, Key>(
  items: readonly Item[],
  keyOf: (item: Item) => Key,
  isSame = (a: Key, b: Key) => a === b,
): [Key, Item[]][] {
  const groups: [Key, Item[]][] = [];
  for (const item of items) {
    const last = groups.at(-1);
    const key = keyOf(item);
    if (last && isSame(last[0], key)) last[1].push(item);
    else groups.push([key, [item]]);
  }
  return groups;
}
