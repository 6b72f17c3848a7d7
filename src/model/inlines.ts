import { joinTexts } from "./keptText";
import {
  type Hyperlink,
  type InlineSdt,
  isChangeable,
  isLinkChild,
  type ParagraphContent,
  type Run,
  type RunContent,
  type SimpleField,
  type TrackedChange,
} from "./paragraph";
import { updateRecord } from "./updateRecord";

export type Control = InlineSdt | SimpleField;

/** What stands in a paragraph or in a run. */
export type InlineItem = ParagraphContent | RunContent;

type Parents = Readonly<{
  /** Only of controls that were opened. */
  control?: Control;
  link?: Hyperlink;
  /** The outermost first. */
  changes?: readonly TrackedChange[];
}>;

/**
 * One smallest item of a paragraph's content, with the run, link and tracked changes in which it stands.
 * Flattened into inlines, content can be edited in the middle and nested again.
 */
export type Inline = Parents &
  (
    | Readonly<{ run: Run; item: RunContent }>
    | Readonly<{ run?: undefined; item: ParagraphContent }>
  );

/** The kinds of records around an item, in the order in which the file format wants their elements. */
export const PARENT_KINDS = ["control", "link", "change", "run"] as const;
export type ParentRecord = Control | Hyperlink | TrackedChange | Run;

export const parentsOf = (
  inline: Inline,
  kind: (typeof PARENT_KINDS)[number],
): readonly ParentRecord[] =>
  kind === "change"
    ? (inline.changes ?? [])
    : [inline[kind]].filter((parent) => parent !== undefined);

/** Fields and content controls are one inline each, unless `isOpened` says otherwise. */
export function flattenContent(
  content: readonly ParagraphContent[],
  parents: Parents = {},
  isOpened: (control: Control) => boolean = () => false,
): Inline[] {
  const inlinesIn = (item: ParagraphContent): Inline[] => {
    switch (item.type) {
      case "run":
        return item.content.map((inner) => ({ ...parents, run: item, item: inner }));
      case "hyperlink":
        return flattenContent(item.children, { ...parents, link: item }, isOpened);
      case "insertion":
      case "deletion":
      case "moveFrom":
      case "moveTo":
        return flattenContent(
          item.content,
          { ...parents, changes: [...(parents.changes ?? []), item] },
          isOpened,
        );
      case "simpleField":
      case "inlineSdt":
        if (!isOpened(item)) return [];
        return flattenContent(item.content, { ...parents, control: item }, isOpened);
      default:
        return [];
    }
  };
  return content.flatMap((item) => {
    const inlines = inlinesIn(item);
    // An empty run or link is an item of its own.
    return inlines.length > 0 ? inlines : { ...parents, item };
  });
}

/**
 * The content that the inlines make up. Neighbours from the same run, link or change stand in it
 * together, and one that is complete again is the very record that it was.
 */
export const nestContent = (inlines: readonly Inline[], depth = 0): ParagraphContent[] =>
  groupBy(inlines, ({ changes }) => changes?.[depth]).flatMap(([change, changed]) => {
    if (!change) return nestLinks(changed);
    const content = nestContent(changed, depth + 1).filter(isChangeable);
    return updateRecord(change, { content });
  });

const nestLinks = (inlines: readonly Inline[]): ParagraphContent[] =>
  groupBy(inlines, ({ link }) => link).flatMap(([link, linked]) => {
    const runs = nestRuns(linked);
    return link ? updateRecord(link, { children: runs.filter(isLinkChild) }) : runs;
  });

const nestRuns = (inlines: readonly Inline[]): ParagraphContent[] =>
  groupBy(inlines, ({ run }) => run).flatMap(([run, group]) => {
    if (!run) return group.flatMap((inline) => (inline.run ? [] : inline.item));
    const content: RunContent[] = [];
    for (const item of group.flatMap((inline) => (inline.run ? inline.item : []))) {
      // Texts that meet become one.
      const last = content.at(-1);
      if (last?.type === "text" && item.type === "text")
        content.splice(-1, 1, joinTexts(last, item));
      else content.push(item);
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
