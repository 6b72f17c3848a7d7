/** Where two texts differ, in a form that can be read. */
export function compareTexts(expected: string, found: string): string {
  let start = 0;
  while (start < expected.length && expected[start] === found[start]) start++;
  let end = 0;
  // The shared end stops where the shared start begins, or one letter would count for both. With
  // "aa" and "aaa", `start` is 2 and `shorter` 0, so `end` stays 0 and the texts show as "aa[]"
  // and "aa[a]".
  const shorter = Math.min(expected.length, found.length) - start;
  while (end < shorter && expected.at(-1 - end) === found.at(-1 - end)) end++;
  const show = (text: string) => {
    const middle = text.slice(start, text.length - end);
    const short = middle.length > 300 ? `${middle.slice(0, 150)} … ${middle.slice(-150)}` : middle;
    const behind = text.slice(text.length - end).slice(0, 30);
    return JSON.stringify(`${text.slice(Math.max(0, start - 30), start)}[${short}]${behind}`);
  };
  return `At ${start}\n  expected ${show(expected)}\n  found    ${show(found)}`;
}
