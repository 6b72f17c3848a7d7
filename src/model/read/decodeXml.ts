/** Throws, with what is wrong with the text. */
export type Refuse = (reason: string) => never;
/** Gives what takes the place of a wrong reference, or throws. */
type Replace = (reason: string) => string;

const REFERENCE = /&(?:#x([\da-f]+);|#(\d+);|(\w+);)?/gi;
const ENTITIES = new Map(Object.entries({ lt: "<", gt: ">", amp: "&", quot: '"', apos: "'" }));

const NO_ATTRIBUTES: ReadonlyMap<string, string> = new Map();

/** The attributes in a well-formed tag, by their names as written. Runs for each tag of a book. */
export function readAttributes(text: string, refuse: Replace): ReadonlyMap<string, string> {
  if (!text) return NO_ATTRIBUTES;
  const attributes = new Map<string, string>();
  let end = 0;
  for (let equals = text.indexOf("="); equals > 0; equals = text.indexOf("=", end)) {
    const name = text.slice(end, equals).trim();
    let start = equals + 1;
    while (text[start] !== '"' && text[start] !== "'") start++;
    end = text.indexOf(text[start] ?? "", start + 1) + 1;
    const value = text.slice(start + 1, end - 1);
    const isPlain = !/[&\t\r\n]/.test(value);
    attributes.set(name, isPlain ? value : decode(value.replace(/\r\n|[\t\r\n]/g, " "), refuse));
  }
  return attributes;
}

/** The text between two tags. */
export const decodeText = (text: string, refuse: Refuse): string =>
  /[&\r]/.test(text) ? decode(text.replace(/\r\n?/g, "\n"), refuse) : text;

const decode = (text: string, refuse: Replace) =>
  text.replace(REFERENCE, (reference, hexadecimal, decimal, name) => {
    const code = hexadecimal ? Number.parseInt(hexadecimal, 16) : Number(decimal);
    if (code <= 0x10ffff) return String.fromCodePoint(code);
    return ENTITIES.get(name) ?? refuse(`${reference}, which stands for nothing`);
  });
