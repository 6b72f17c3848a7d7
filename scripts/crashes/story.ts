const NUMBERS_PER_PARAGRAPH = 60;

let written = "";
let next = 1;

/** The numbers from 1 on, with spaces and ends of paragraphs between them: no two places are alike. */
export function story(length: number): string {
  for (; written.length < length; next++) {
    written += next + (next % NUMBERS_PER_PARAGRAPH === 0 ? "\n" : " ");
  }
  return written.slice(0, length);
}

/** How much of the story a text holds. Fails for one that holds anything else. */
export function measureStory(name: string, text: string): number {
  const expected = story(text.length);
  if (text === expected) return text.length;
  let start = 0;
  while (text[start] === expected[start]) start++;
  const [found, wanted] = [text, expected].map((one) =>
    one.slice(Math.max(start - 20, 0), start + 40),
  );
  throw new Error(`${name} is damaged at ${start}: ${JSON.stringify({ found, wanted })}`);
}
