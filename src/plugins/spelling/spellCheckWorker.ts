/*
 * Answers spelling requests off the page's thread, one message at a time, from the single checker
 * that this module holds. An init request replaces that checker, while changes to the personal
 * words alter it in place. Checks and suggestions carry the id of their request back, so that an
 * answer can be matched to its question.
 */
import { SpellChecker } from "./SpellChecker";

export type SpellCheckRequest =
  | {
      type: "init";
      payload: { locale: string; aff: string; dic: string; personalWords: readonly string[] };
    }
  | { type: "check"; payload: { id: string; words: string[] } }
  | { type: "suggest"; payload: { id: string; word: string } }
  | { type: "add-personal" | "remove-personal"; payload: { word: string } }
  | { type: "clear-personal"; payload: { words: readonly string[] } };

export type SpellCheckAnswer =
  | { type: "initialized"; locale: string }
  /** `results` says of each word whether it is right. */
  | { type: "check-result"; id: string; results: boolean[] }
  | { type: "suggest-result"; id: string; suggestions: string[] };

/** Null until the first dictionary has come. */
let checker: SpellChecker | null = null;

addEventListener("message", ({ data }: MessageEvent<SpellCheckRequest>) => {
  const answer = handleRequest(data);
  // Changes to the personal words give undefined and post nothing, so nobody may wait for a reply
  // to them.
  if (answer) postMessage(answer);
});

function handleRequest({ type, payload }: SpellCheckRequest): SpellCheckAnswer | undefined {
  switch (type) {
    case "init":
      // A new checker knows nothing of the words added to the one before, which is why each init
      // brings all personal words along.
      checker = new SpellChecker(payload.aff, payload.dic);
      checker.addWords(payload.personalWords);
      return { type: "initialized", locale: payload.locale };
    case "check": {
      // Without a checker each word counts as right. The results keep the order of the words,
      // because the service pairs them by index.
      const results = payload.words.map((word) => checker?.isCorrect(word) ?? true);
      return { type: "check-result", id: payload.id, results };
    }
    case "suggest": {
      const suggestions = checker?.suggest(payload.word) ?? [];
      return { type: "suggest-result", id: payload.id, suggestions };
    }
    case "add-personal":
      checker?.addWords([payload.word]);
      return undefined;
    case "remove-personal":
      checker?.removeWords([payload.word]);
      return undefined;
    case "clear-personal":
      checker?.removeWords(payload.words);
      return undefined;
  }
}
