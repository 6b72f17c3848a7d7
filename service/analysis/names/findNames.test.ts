/*
 * Runs findNames on short scenes and compares the people, places and phrases it tells. The scenes
 * pass through findIn, which makes paragraphs of their lines, and mostly through namesIn, which
 * makes lists that are easy to compare. Many scenes are repeated, since findNames goes by counts
 * and shares: one word more or less can move a name across a threshold.
 */
import { expect, test } from "vitest";
import { findNames } from "./findNames";

/**
 * Each line becomes a paragraph of its own. None is a heading, because findNames blanks the text
 * of headings, and the turns to take are a stub that never waits.
 */
const findIn = (text: string) => {
  const paragraphs = text
    .trim()
    .split("\n")
    .map((line) => ({
      text: line.trim(),
      isHeading: false,
      top: 0,
      bottom: 0,
    }));
  return findNames(paragraphs, () => undefined);
};

/**
 * Joins the forms of a name in their order, so a test also checks which one is shown first.
 * Sorting the names hides their order by frequency.
 */
const namesIn = async (text: string) => {
  const names = await findIn(text);
  const of = (type: string) =>
    names.filter((name) => name.type === type).map(({ forms }) => forms.join(" = "));
  return { people: of("Character").sort(), places: of("Location").sort() };
};

// The language only names the test: findNames has to recognize it from the text. Places must be
// listed in sorted order here, as only the people are sorted before comparing.
test.each([
  [
    // "Will" is also a word, "Tuesday" and "the Captain" are no names.
    "English",
    `The rain had not stopped since Tuesday. Will stood at the window in Port Ellery and hated the boats.
    “You will catch your death,” said Mara. She had known Will since school.
    “Will you stop worrying?” he said. Mara laughed. On Tuesday the Captain had asked for Will.
    They drove from Port Ellery to Saint Marren. “Will,” said Mara, “the Captain is in Saint Marren.”
    Will nodded. It was Tuesday again. From Saint Marren to Port Ellery it is two hours. The Captain was late.`,
    ["Mara", "Will"],
    ["Port Ellery", "Saint Marren"],
  ],
  [
    // Every noun is capitalized.
    "German",
    `Der Regen fiel auf die Dächer. Anna stand am Fenster. Sie hatte Angst, aber sie sagte es niemandem.
    „Komm vom Fenster weg“, sagte Jonas. Er hatte Hunger. Anna lachte. Die Angst blieb.
    „Du hast immer Hunger“, antwortete Anna. Jonas nickte. Am Abend fuhren sie nach Travemünde.
    In Travemünde war es still. „Jonas“, sagte Anna, „das Fenster!“ Jonas sah das Fenster. Der Hunger war fort.
    Das Licht in Travemünde war hell. Die Angst kam mit dem Licht, und das Licht ging.`,
    ["Anna", "Jonas"],
    ["Travemünde"],
  ],
  [
    // Titles are written small, and an article may lose its vowel.
    "French",
    `Camille regardait les toits. Elle attendait Henri. Madame Lenoir ne quittait jamais Dieppe.
    — Tu es en retard, dit Camille à madame Lenoir. Henri sourit. Il était à Dieppe avec madame Lenoir.
    — Il pleut en Normandie, dit Henri. Camille pensa qu’en Normandie il pleut toujours. Elle était à Dieppe.
    Il partit avec Henri. Madame Lenoir répondit qu’en Normandie on meurt aussi. Camille entra à Dieppe.`,
    ["Camille", "Henri", "madame Lenoir"],
    ["Dieppe", "Normandie"],
  ],
  [
    "Spanish",
    `Lucía miraba el puerto de Cádiz. Ella esperaba a Mateo.
    —Llegas tarde —dijo Lucía. Mateo había visto a don Anselmo en Cádiz.
    —Don Anselmo está en Sevilla —dijo Mateo. En Sevilla, don Anselmo tenía una casa. Lucía miró la calle.
    En Sevilla no llovía. «Pasad», dijo don Anselmo. En Cádiz, dijo Mateo, siempre llueve.`,
    ["Lucía", "Mateo", "don Anselmo"],
    ["Cádiz", "Sevilla"],
  ],
])("finds the people and places of a story in %s", async (_language, text, people, places) => {
  expect(await namesIn(text)).toEqual({ people: people.sort(), places });
});

test("knows a name that only begins sentences and follows commas", async () => {
  // "Maren" is never small, so following a comma counts for it. "Never" is small once in each
  // scene, so its commas don't count: 6 large against 2 small, but none amid a sentence.
  const scene = `“No,” Maren said. When the bell rang, Maren rose. Maren never slept. ‘So’, Halloran said.
    Halloran knew, but Halloran slept. The sign said, Never wake him. Never. So, Never it was.`;
  expect((await namesIn([scene, scene].join("\n"))).people).toEqual(["Halloran", "Maren"]);
});

test("takes a word that is written large now and then for nobody", async () => {
  // Both words are small at least as often as large, "death" 6 to 4 and "grace" 8 to 6 in the
  // doubled text. So kindIn takes them for words and wants a share of personal clues above 0.3.
  const scene = `He feared that Death would come: a death by water, a slow death, the death of a dog. He saw Death.
    “Will you say grace, Grace?” he said. Grace laughed with grace. Then Grace left, full of grace and of good grace.`;
  // Once would not do: only "Then Grace" stands amid a sentence, and a word that is also a name
  // needs two of these.
  expect((await namesIn([scene, scene].join("\n"))).people).toEqual(["Grace"]);
});

test("tells places by what they are called", async () => {
  // A place needs clues in more than a fifth of its mentions, with one added to their number. Were
  // one of the two "Moab" in each scene such a clue, that would give 2 / (4 + 1) = 0.4.
  const scene = `Balak was king of Moab. Balak stood at the river Arnon. The land of Goshen was far, said Balak.
    Mount Sinai smoked. “Moab is mine,” said Balak. The river Arnon rose. From Mount Sinai he saw the land of Goshen.`;
  expect(await namesIn([scene, scene].join("\n"))).toEqual({
    people: ["Balak"],
    places: ["Arnon", "Goshen", "Moab", "Mount Sinai"],
  });
});

test("takes a surname that is shared for nobody", async () => {
  const scene = `Hanne Brock looked at Tobias Brock. The sign said Brock. “Tobias,” said Hanne, “it says Brock.”
    Mr.\u00A0Pell greeted Tobias. Hanne nodded to Mr.\u00A0Pell.`;
  // The full names stand once in each scene, and only the repetition makes them forms, which need
  // two uses. The bare first names come first because they are more frequent.
  expect((await namesIn([scene, scene].join("\n"))).people).toEqual([
    "Hanne = Hanne Brock",
    "Mr. Pell",
    "Tobias = Tobias Brock",
  ]);
});

test("tells what begins like a name and means something else", async () => {
  // "Rose" is 10 times large and 6 times small, so what follows decides at the beginning of a
  // sentence. "Mark", 10 to 2, would pass as a name by its counts, had the word after it not ruled
  // that out before.
  const scene = `She had seen Will and Rose. “Will you come?” he asked. Will drove. Rose petals fell on Will.
    “Will,” said Rose, “it will be late.” He will see Rose by the rose. A rose is a rose. It will do. Rose smiled.
    “Mark my words,” said Mark. It left a mark. Will and Mark left. Mark never smiled at Mark.`;
  const found = await findIn([scene, scene].join("\n"));
  // Each phrase stands twice in the text but is told once, since gatherNames collects them in a
  // Set.
  expect(found.flatMap(({ otherPhrases }) => otherPhrases).sort()).toEqual([
    "Mark my",
    "Rose petals",
    "Will you",
  ]);
});

test("joins the names of one person, and keeps relatives apart", async () => {
  const scene = `“Emma Woodhouse,” said Mrs. Weston, “is here.” Mr. Weston nodded. Then Emma laughed.
    Mrs. Weston asked Emma to sit. Mr. Weston looked at Jane Fairfax. “Miss Fairfax,” said Weston, “sings.”
    The Westons were happy for Emma and for Miss Fairfax, and Jane smiled at the Westons.`;
  // "Miss Fairfax" joins the only full name that ends in Fairfax. "Mrs. Weston" has 6 of 15
  // mentions, far above the share of 0.05 that makes her another person, and the bare "Weston"
  // goes to the man.
  expect((await namesIn([scene, scene, scene].join("\n"))).people).toEqual([
    "Emma = Emma Woodhouse",
    "Miss Fairfax = Jane Fairfax = Jane",
    "Mr. Weston = Weston",
    "Mrs. Weston",
  ]);
});

test("knows who is meant by a full name that stands only once", async () => {
  const found = await findIn(
    "Kit Lowry came in. “Kit,” said Hanne. Kit sat down. Then Kit smiled.",
  );
  // "Kit Lowry" adds its mention to the three of "Kit", but isn't listed as a form, because it is
  // written only once.
  expect(found.map(({ forms, mentions }) => [forms, mentions.length])).toEqual([[["Kit"], 4]]);
});
