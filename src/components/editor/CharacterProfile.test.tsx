/*
 * Renders a character's profile to static markup and checks the text a reader would see, for a
 * character without details and for one whose details have unexpected shapes. Both go the way of
 * the real card, from raw nodes and links through getSelectedNodeDetails to the component.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import type { BookRecord } from "../../services/records/bookRecord";
import type { WorldMapData } from "../../services/worldMapData";
import { CharacterProfile } from "./CharacterProfile";
import { getSelectedNodeDetails } from "./characterDetails";
import { readLinks, readNodes } from "./graph/readStory";

const nodes = [
  { id: "ines", name: "Ines", type: "Character" },
  { id: "pell", name: "Pell", type: "Character" },
];
/**
 * One link comes in and has no label, which reads as “Connected”. The other goes out to a node
 * that doesn't exist, which reads as “Unknown”.
 */
const links = [
  { source: "pell", target: "ines" },
  { source: "ines", target: "gone", label: "rival of" },
];

/** What one reads on the card of Ines. */
function readCard(detail: unknown, book: Partial<BookRecord> = {}): string {
  // The cast lets a test pass details that the types would forbid.
  const worldMap = { nodes, links, details: { ines: detail } } as unknown as WorldMapData;
  const character = getSelectedNodeDetails(readNodes(nodes)[0]!, worldMap, readLinks(links));
  const html = renderToStaticMarkup(
    <CharacterProfile character={character} book={{ id: "book", ...book }} />,
  );
  // Bold and small tags vanish, so that a sentence stays in one piece. Any other tag becomes a
  // bar, and bars with only space between them merge into one: two nested elements around “Likes”
  // give “|Likes|”. Entities stay escaped, hence “&amp;” in an expectation below.
  return html
    .replaceAll(/<\/?(b|small)>/g, "")
    .replaceAll(/<[^>]+>/g, "|")
    .replaceAll(/\|[\s|]*/g, "|");
}

test("a character without analysis has a card of mentions and links", () => {
  const card = readCard(undefined, {
    manuscriptAnalysis: {
      nlpAnalysis: {
        entities: {
          topPeople: [
            { text: "Ines Tolland", count: 2 },
            { text: "Ines", count: 4 },
          ],
        },
      },
      repetitionAnalysis: {
        repetitivePhrases: [{ phrase: "said Ines", count: 9, context: "x".repeat(150) }],
      },
    },
    pageExemplaryPassages: [1, 2, 3, 4, 5].map((page) => ({ quote: "Ines rang.", page })),
  });
  // Both entries count for Ines, 2 + 4, and the first one gives the name of the match.
  expect(card).toContain("Mentioned 6 times in the manuscript (matched as “Ines Tolland”).");
  expect(card).toContain("|NLP: 6|Exemplary: 5|Repetition: 1|");
  expect(card).toContain("|“Ines rang.”— p. 3|+2 more exemplary|");
  // The context of 150 letters is cut to 100 and gets an ellipsis.
  expect(card).toContain(`|“said Ines” ×9${"x".repeat(100)}…|`);
  expect(card).toContain("|Likes|None mentioned|Dislikes|None mentioned|Allergies|None known|");
  expect(card).toContain("|Pell Connected|Unknown rival of|");
});

test("odd records are read as far as they make sense", () => {
  // The age is a number, and a plain string stands where a list or a record might be. Such values
  // should still appear as text.
  const card = readCard({
    age: 41,
    traits: "exact",
    appearance: "tall",
    personality: { interests: "bells", traits: null },
    trivia: [],
    relationships: [{ targetName: "Bram", type: "friend" }, "odd"],
  });
  expect(card).toContain("|Ines|41|Details|Appearance|tall|");
  expect(card).toContain("|Hobbies &amp; Interests|bells|");
  expect(card).toContain("|Connections|Bram friend|");
  // Details of any use take the place of the mentions.
  expect(card).not.toContain("Mentions");
});
