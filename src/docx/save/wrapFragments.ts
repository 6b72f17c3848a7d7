import {
  flattenContent,
  type Inline,
  PARENT_KINDS,
  type ParentRecord,
  parentsOf,
} from "../../model/inlines";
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
    flattenContent(content).flatMap(({ changes = [] }) => changes.map(recordAsRead)),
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
  const parents = inline ? PARENT_KINDS.flatMap((kind) => parentsOf(inline, kind)) : [];
  const isBeside = (neighbour: InlineFragment | undefined) =>
    neighbour &&
    PARENT_KINDS.some((kind) =>
      parentsOf(neighbour.inline, kind).some((parent) => parents.includes(parent)),
    );
  return [before, behind].find(isBeside)?.leaf;
}

function wrapFragment(
  { xml, inline, leaf: own }: InlineFragment,
  leaf: InlineLeaf | undefined,
  sources: Sources,
): Fragment {
  const around = leaf ? wrappersInFile(leaf, inline, sources) : [];
  let place = 0;
  for (const kind of PARENT_KINDS) {
    for (const parent of parentsOf(inline, kind)) {
      const known = around.findLastIndex(({ record, wrapper }) =>
        record ? record === parent : wrapper.kind === kind,
      );
      if (known < 0) {
        const wrapper = { ...newWrapper(parent, sources), owner: parent, kind };
        around.splice(place, 0, { wrapper, record: parent });
      }
      place = known < 0 ? place + 1 : known + 1;
    }
  }
  const wrappers = around.map(({ wrapper }) => wrapper);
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

const isDeleted = ({ changes = [] }: Inline) =>
  changes.some(({ type }) => type === "deletion" || type === "moveFrom");

/** An element, and the record around an inline that it says; none for what the model does not know. */
type Around = Readonly<{ wrapper: Wrapper; record?: ParentRecord }>;

/** The elements around a leaf, but for those whose records are no longer around `inline`. */
function wrappersInFile(leaf: InlineLeaf, inline: Inline, { texts }: Sources): Around[] {
  const changes = parentsOf(leaf.inline, "change").values();
  return leaf.wrappers.flatMap((wrapper): Around | [] => {
    const { kind } = wrapper;
    if (kind === "text") return inline.item.type === "text" ? { wrapper } : [];
    const old = kind === "change" ? changes.next().value : kind && leaf.inline[kind];
    if (!kind || !old) return { wrapper };
    const record = parentsOf(inline, kind).find((parent) => recordAsRead(parent) === old);
    if (!record || !leadsThere(record, old)) return [];
    const properties = record.type === "run" && editProperties(record, wrapper, texts);
    return { wrapper: properties === false ? wrapper : { ...wrapper, properties }, record };
  });
}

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
