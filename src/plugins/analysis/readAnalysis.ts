import { isRecord } from "../../model/isRecord";
import { remember } from "../../model/remember";
import type { BookRecord } from "../../services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../services/records/manuscriptAnalysis";

// The analysis is written by a language model, and now and then of another shape than agreed. It is
// compared with the examples here: all items of a list with the first one, texts and numbers by kind.

const TEXTS = [""];
const LOOK = { height: "", weight: "", hair: "", style: "" };
const TASTES = { likes: TEXTS, dislikes: TEXTS, favoriteFoods: TEXTS, allergies: TEXTS };
const NATURE = {
  traits: TEXTS,
  interests: TEXTS,
  iqLevel: "",
  mbti: "",
  alignment: "",
  orientation: "",
  relationshipStatus: "",
};
const PERSON = {
  id: "",
  summary: "",
  avatarUrl: "",
  age: "",
  sex: "",
  nationality: "",
  ethnicity: "",
  role: "",
  appearance: LOOK,
  personality: NATURE,
  trivia: TASTES,
  relationships: [{ targetName: "", type: "", description: "" }],
};
const DETAIL = { ...PERSON, ...LOOK, ...TASTES, ...NATURE, description: "", significance: "" };
const CHAPTER = { chapter: 0, title: "" };
const NAMES = [{ id: "", text: "", count: 0 }];
/** Stands for all keys. */
const ANY_KEY = "";

const EXAMPLE: ManuscriptAnalysis = {
  characterAnalysis: { characters: [{ ...PERSON, name: "" }] },
  worldMap: {
    nodes: [{ id: "", name: "", type: "" }],
    details: { [ANY_KEY]: { ...DETAIL, aliases: TEXTS } },
    timeline: [{ type: "", summary: "", involvedCharacterIds: TEXTS }],
    events: [{ type: "", summary: "", involvedCharacterIds: TEXTS }],
  },
  nlpAnalysis: {
    consistency: {
      possibleNameVariants: [{ canonical: "", variants: TEXTS }],
      phrasesWithoutName: TEXTS,
    },
    entities: { topPeople: NAMES, topPlaces: NAMES, topOrganizations: NAMES },
  },
  pacingAnalysis: { points: [{ ...CHAPTER, pacingScore: 0 }] },
  tensionConflictAnalysis: { tensionData: [{ ...CHAPTER, tension: 0 }], summary: "" },
};

/** The book with all of its analysis that can be used. One odd entry spoils nothing. */
export const withReadableAnalysis = remember((book: BookRecord): BookRecord => {
  const { manuscriptAnalysis } = book;
  const readable = read(manuscriptAnalysis, EXAMPLE);
  return readable === manuscriptAnalysis
    ? book
    : { ...book, manuscriptAnalysis: readable as ManuscriptAnalysis | undefined };
});

/** The value itself when it is as agreed, else what can be used of it, or undefined. */
function read(value: unknown, example: unknown): unknown {
  if (value === undefined || value === null) return undefined;
  if (Array.isArray(example)) return readList(value, example[0]);
  if (isRecord(example) && isRecord(value)) return readRecord(value, example);
  if (typeof example === "number") return typeof value === "number" ? value : undefined;
  // Older analyses keep some records as a text.
  return typeof value === "string" || typeof value === "number" ? String(value) : undefined;
}

function readList(value: unknown, example: unknown): unknown {
  // A single item may stand in the place of its list.
  const items = [value].flat();
  const readable = items.map((item) => read(item, example)).filter((item) => item !== undefined);
  const isAsAgreed = Array.isArray(value) && items.every((item, index) => item === readable[index]);
  return isAsAgreed ? value : readable;
}

function readRecord(value: Record<string, unknown>, example: Record<string, unknown>): unknown {
  const everyExample = example[ANY_KEY];
  const changes = Object.keys(everyExample ? value : example)
    .map((key) => [key, read(value[key], everyExample ?? example[key])] as const)
    .filter(([key, readable]) => readable !== value[key]);
  return changes.length > 0 ? { ...value, ...Object.fromEntries(changes) } : value;
}
