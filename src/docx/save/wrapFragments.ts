import { flattenContent, type Inline, PARENT_KINDS, type ParentRecord } from "../../model/inlines";
import type { Paragraph, Run } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import { changeTags, linkTags, toDeletedText, toPlainText } from "../write/serializeParagraph";
import { serializeRunProperties } from "../write/serializeTextFormatting";
import type { InlineFragment, Sources } from "./fragmentsOfParagraph";
import type { Fragment } from "./joinFragments";
import type { Wrapper } from "./leavesIn";
import { type InlineLeaf, isMarker } from "./paragraphInFile";

/**
 * Finds the elements for each fragment: those that were around it in the file, as far as the author has not
 * taken it out of them, and new ones for what is around it since.
 */
export function wrapFragments(
  { content }: Paragraph,
  fragments: readonly InlineFragment[],
  sources: Sources,
): readonly Fragment[] {
  const openChanges = new Set(
    flattenContent(content).map(({ change }) => change && recordAsRead(change)),
  );
  // The mark of a comment may stand in a change of its own.
  const isOpen = ({ owner }: Wrapper) => {
    const [change] = sources.paragraphs.flatMap(({ changes }) => changes.get(owner) ?? []);
    return !change || openChanges.has(change);
  };
  return fragments.map((fragment, index) => {
    const { inline, leaf, xml } = fragment;
    return isMarker(inline.item)
      ? { ...leaf, wrappers: leaf?.wrappers.filter(isOpen) ?? [], xml }
      : wrapFragment(fragment, leaf ?? findLeafBeside(fragments, index), sources);
  });
}

/** Where a neighbour was read that shares a record with a new fragment: both can share its element. */
function findLeafBeside(fragments: readonly InlineFragment[], index: number) {
  const isInFile = ({ leaf, inline }: InlineFragment) => leaf && !isMarker(inline.item);
  const before = fragments.findLast((one, at) => at < index && isInFile(one));
  const behind = fragments.find((one, at) => at > index && isInFile(one));
  const { inline } = fragments[index] ?? {};
  const isBeside = (neighbour: InlineFragment | undefined) =>
    PARENT_KINDS.some((kind) => inline?.[kind] && inline[kind] === neighbour?.inline[kind]);
  return [before, behind].find(isBeside)?.leaf;
}

function wrapFragment(
  { xml, inline, leaf: own }: InlineFragment,
  leaf: InlineLeaf | undefined,
  sources: Sources,
): Fragment {
  const wrappers = leaf ? wrappersInFile(leaf, inline, sources) : [];
  for (const [depth, kind] of PARENT_KINDS.entries()) {
    const parent = inline[kind];
    if (!parent || wrappers.some((wrapper) => wrapper.kind === kind)) continue;
    const outer = PARENT_KINDS.slice(0, depth);
    const place = wrappers.findLastIndex((wrapper) => outer.some((one) => one === wrapper.kind));
    wrappers.splice(place + 1, 0, { ...newWrapper(parent, sources), owner: parent, kind });
  }
  const isText = inline.item.type === "text";
  if (isText && wrappers.at(-1)?.kind !== "text") {
    const tags = { startTag: "<w:t>", properties: "", endTag: "</w:t>" };
    wrappers.push({ ...tags, owner: inline, kind: "text" });
  }
  if (own && isDeleted(inline) === isDeleted(own.inline)) return { ...leaf, xml, wrapIn: wrappers };
  const rename = isDeleted(inline) ? toDeletedText : toPlainText;
  return {
    ...leaf,
    xml: isText ? xml : rename(xml),
    wrapIn: wrappers.map((wrapper) =>
      wrapper.kind === "text"
        ? { ...wrapper, startTag: rename(wrapper.startTag), endTag: rename(wrapper.endTag) }
        : wrapper,
    ),
  };
}

const isDeleted = ({ change }: Inline) =>
  change?.type === "deletion" || change?.type === "moveFrom";

/** The elements around a leaf, but for those whose records are no longer around `inline`. */
const wrappersInFile = (leaf: InlineLeaf, inline: Inline, { texts }: Sources): Wrapper[] =>
  leaf.wrappers.flatMap((wrapper) => {
    const { kind } = wrapper;
    if (kind === "text") return inline.item.type === "text" ? wrapper : [];
    const old = kind && leaf.inline[kind];
    if (!old) return wrapper;
    const parent = inline[kind];
    if (!parent || recordAsRead<ParentRecord>(parent) !== old || !leadsThere(parent, old)) {
      return [];
    }
    return parent.type === "run"
      ? { ...wrapper, properties: editProperties(parent, wrapper, texts) }
      : wrapper;
  });

/** Whether a link still has the target that it had; nothing else has any. */
const leadsThere = (parent: ParentRecord, old: ParentRecord) =>
  parent.type !== "hyperlink" ||
  old.type !== "hyperlink" ||
  linkTags(parent)[0] === linkTags(old)[0];

function newWrapper(parent: ParentRecord, { paragraphs, texts }: Sources) {
  const wrapper = ([startTag, endTag]: readonly [string, string], properties = "") => ({
    startTag,
    properties,
    endTag,
  });
  if (parent.type === "hyperlink") return wrapper(linkTags(parent));
  if ("info" in parent) return wrapper(changeTags(parent));
  if (parent.type !== "run") throw new Error(`A new ${parent.type} is written whole.`);
  const [inFile] = paragraphs.flatMap(({ leaves }) =>
    recordAsRead(parent).content.flatMap((item) => leaves.get(item) ?? []),
  );
  const before = inFile?.wrappers.find(({ kind }) => kind === "run");
  return wrapper(["<w:r>", "</w:r>"], editProperties(parent, before, texts));
}

/** The properties of a run, with all that the file says of it beyond what the model knows. */
const editProperties = (run: Run, inFile: Wrapper | undefined, texts: Sources["texts"]): string =>
  texts.edit(
    "w:rPr",
    inFile?.properties ?? "",
    inFile ? serializeRunProperties(recordAsRead(run)) : "",
    serializeRunProperties(run),
  );
