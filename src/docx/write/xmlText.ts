import type { TableMeasurement } from "../../model/table";

// One character that XML forbids makes a whole part unreadable. Surrogates match only when alone.
const FORBIDDEN = /[^\t\n\r\u{20}-\u{D7FF}\u{E000}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu;

export const withoutForbidden = (text: string): string => text.replace(FORBIDDEN, "");

/** A plain text as it stands in XML. */
export const escapeXml = (text: string): string =>
  withoutForbidden(text)
    .replaceAll("&", "&amp;")
    .replaceAll("<", "&lt;")
    .replaceAll(">", "&gt;")
    .replaceAll('"', "&quot;")
    .replaceAll("'", "&apos;");

export type AttributeValues = Readonly<Record<string, string | number | null | undefined>>;

/** ` name="value"` for each value that there is; an empty text is none. */
export function attributes(values: AttributeValues): string {
  let text = "";
  for (const [name, value] of Object.entries(values)) {
    if (value != null && value !== "") text += ` ${name}="${attributeText(String(value))}"`;
  }
  return text;
}

/** A parser would turn line breaks and tabs in an attribute into spaces; references survive. */
const attributeText = (text: string) =>
  escapeXml(text).replace(/[\t\n\r]/g, (space) => `&#${space.charCodeAt(0)};`);

export const element = (name: string, values: AttributeValues = {}, content = ""): string => {
  const start = `<${name}${attributes(values)}`;
  return content ? `${start}>${content}</${name}>` : `${start}/>`;
};

/** An element that says nothing without attributes. */
export function elementOfAttributes(name: string, values: AttributeValues): string {
  const text = attributes(values);
  return text && `<${name}${text}/>`;
}

export const elementOfValue = (name: string, value: AttributeValues[string]) =>
  elementOfAttributes(name, { "w:val": value });

/** A flag that is off is written too: a style may switch it on. */
export const elementOfFlag = (name: string, flag: boolean | null | undefined) =>
  flag == null ? "" : flag ? `<${name}/>` : `<${name} w:val="0"/>`;

/** An element that says nothing without children. */
export function elementOfChildren(name: string, children: readonly string[]): string {
  const content = children.join("");
  return content && `<${name}>${content}</${name}>`;
}

export const serializeMeasurement = (measurement: TableMeasurement | undefined, name: string) =>
  measurement ? element(`w:${name}`, { "w:w": measurement.value, "w:type": measurement.type }) : "";

/** What stands between the tags of a `w:rPr` without attributes. */
export const extractRPrInner = (text: string) => extractInner(text, "w:rPr");
export const extractPPrInner = (text: string) => extractInner(text, "w:pPr");

function extractInner(text: string, name: string): string {
  const [start, end] = [`<${name}>`, `</${name}>`];
  return text.startsWith(start) && text.endsWith(end) ? text.slice(start.length, -end.length) : "";
}
