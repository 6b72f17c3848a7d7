/*
 * Runs quotationsIn over paragraphs in several styles of quoting and compares the stretches it
 * marks.
 */
import { expect, test } from "vitest";
import { quotationsIn } from "./quotations";

// In the Spanish row the third dash opens the second speech, so that dash and the full stop after
// it belong to the result.
test.each([
  ["English", "“No,” said Emma. “It’s late.”", ["“No,”", "“It’s late.”"]],
  ["straight", 'Emma said "no" twice, "no".', ['"no"', '"no"']],
  ["British", "‘It isn’t Anna’s,’ he said. ‘Is it?’", ["‘It isn’t Anna’s,’", "‘Is it?’"]],
  ["German", "„Nein“, sagte sie. »Doch«, sagte er.", ["„Nein“", "»Doch«"]],
  ["French", "Il dit : « Non. » Elle rit.", ["« Non. »"]],
  ["Japanese", "「いいえ」と言った。", ["「いいえ」"]],
  ["Spanish", "—No —dijo Ana—. Es tarde.", ["—No", "—. Es tarde."]],
  [
    "going on in the next paragraph",
    "“I was young. “I was happy.",
    ["“I was young. “I was happy."],
  ],
  ["silent", "Emma’s sister had left – at last.", []],
])("finds what is spoken: %s", (_style, text, spoken) => {
  expect(quotationsIn(text).map(({ start, end }) => text.slice(start, end).trim())).toEqual(spoken);
});
