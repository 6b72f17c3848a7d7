import type { Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { schema } from "../../schema/schema";
import { p, show, stateOf } from "../../schema/testDocs";
import { createSuggestionModePlugin } from "./suggestionModePlugin";

// Documents with tracked changes as text: "old {-a gone}{+a new}{+B-a both}". The sign says what
// happened to the text, the letter names the revision: small ones are Ann's, capitals are Ben's.
// A "¶" in the last change of a paragraph stands for its end. Paragraphs are parted by " / ", cursor and selection are written as in every test document.

/** The document while Ann makes suggestions. */
export function suggestingState(text: string): EditorState {
  const paragraphs = text.split(" / ").map((line) => {
    const [, signs] = /\{(\S+) [^{]*¶\}$/.exec(line) ?? [];
    const [revision] = signs ? revisionsOf(signs) : [];
    const type = signs?.startsWith("+") ? "insertion" : "deletion";
    const markChange = revision
      ? ({ type, info: { id: revision.revisionId, author: revision.author } } as const)
      : null;
    const text = line.replace("¶", "").replace(/\{\S+ \}/, "");
    return p({ markChange }, ...text.split(/(\{.*?\})/).map(readChange));
  });
  const state = stateOf(...paragraphs);
  return state.reconfigure({
    plugins: [createSuggestionModePlugin(true, "Ann"), ...state.plugins],
  });
}

function readChange(part: string): string | Node {
  const [, signs, text] = /^\{(\S+) (.*)\}$/s.exec(part) ?? [];
  if (!signs || !text) return part;
  const marks = revisionsOf(signs).map(({ sign, ...attrs }) =>
    schema.mark(sign === "+" ? "insertion" : "deletion", attrs),
  );
  return text === "\t" ? schema.node("tab", null, undefined, marks) : schema.text(text, marks);
}

const revisionsOf = (signs: string) =>
  Array.from(signs.matchAll(/([+-])(\w)/g), ([, sign, letter = ""]) => ({
    sign,
    revisionId: letter.charCodeAt(0),
    author: letter < "a" ? "Ben" : "Ann",
  }));

/** Revisions made since are numbered in the order in which they stand. */
export function showChanges(state: EditorState): string {
  const newIds: string[] = [];
  const nameOf = (id: string) => {
    if (Number(id) < 1000) return String.fromCharCode(Number(id));
    if (!newIds.includes(id)) newIds.push(id);
    return newIds.indexOf(id) + 1;
  };
  const shown = show(state).replace(/<(.*?)>(.*?)<\/>/g, (_all, marks: string, text: string) => {
    const changes = marks.matchAll(/(insertion|deletion)\{revisionId:(\d+)/g);
    const signs = Array.from(
      changes,
      ([, kind, id = ""]) => (kind === "insertion" ? "+" : "-") + nameOf(id),
    );
    return signs.length > 0 ? `{${signs.join("")} ${text}}` : text;
  });
  const withEnds = shown.replace(
    /\{markChange:\{type:(\w+),info:\{id:(\d+).*?\}\}\}/g,
    (_all, type: string, id: string) => `{${type === "insertion" ? "+" : "-"}${nameOf(id)} ¶}`,
  );
  // A cursor at the edge of a change stands outside.
  return withEnds.replace(/(\{\S+ )\|/g, "|$1").replaceAll("|}", "}|");
}
