/*
 * Checks which details an entry gets, with each row laying a few parts over an entity that has
 * only a name.
 */
import { expect, test } from "vitest";
import type { AnalysisEntity } from "../../analysis/AnalysisEntity";
import { toCodexEntities } from "./toCodexEntities";

const ENTITY: AnalysisEntity = {
  id: "e",
  canonicalName: "Anna",
  aliases: [],
  type: "Character",
  matchPatterns: [],
};

// In the second row the blank description gives way to the summary, and the role also stands in
// for the missing significance. In the third the empty style and the empty trait are left out.
test.each<[string, Partial<AnalysisEntity>, object]>([
  ["nothing but a name", {}, {}],
  [
    "a role and a description of blanks",
    { summary: "A queen", detail: { role: "Major", description: "  " } },
    { description: "A queen", role: "Major", significance: "Major" },
  ],
  [
    "what she looks and is like",
    {
      character: {
        appearance: { hair: "red", height: "tall", style: "" },
        personality: { alignment: "good", mbti: "INTJ", traits: ["", "calm"] },
      },
    },
    {
      appearance: "Height: tall · Hair: red",
      personality: "MBTI INTJ · good",
      traits: ["calm"],
      mbti: "INTJ",
      alignment: "good",
    },
  ],
  [
    "texts in place of lists and records",
    { detail: { traits: "calm", appearance: "red hair" }, aliases: ["Ann"] },
    { traits: ["calm"], appearance: "red hair", aliases: ["Ann"] },
  ],
])("an entry tells %s", (_what, entity, detail) => {
  const [entry] = toCodexEntities([{ ...ENTITY, ...entity }]);
  // toEqual ignores keys that are undefined, but an empty text or list left in the detail would
  // fail.
  expect(entry?.detail).toEqual(detail);
});
