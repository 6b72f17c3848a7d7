import type { Attrs, ParseRule, TagParseRule } from "prosemirror-model";
import { NAMESPACES } from "../../../docx/write/namespaces";
import { parseFieldType } from "../../../model/read/fieldType";
import { getChildElements, parseXmlDocument, type XmlElement } from "../../../model/read/xml";
import { SAFE_TARGET } from "../marks/referenceMarks";

// A page can use the editor's own class names, with any values. What is pasted from it must neither
// load nor run anything, here or in the saved file.

/** The same rule for HTML from elsewhere. What it does not take stays as plain text. */
export function distrust(rule: ParseRule): ParseRule {
  if (!isTagRule(rule) || !rule.getAttrs) return rule;
  const { getAttrs } = rule;
  const check = CHECKS.get(rule.node ?? rule.mark ?? "");
  return {
    ...rule,
    getAttrs(element: HTMLElement) {
      const attrs = getAttrs(element);
      if (!attrs) return attrs;
      const harmless = Object.fromEntries(Object.entries(attrs).filter(isHarmless));
      return check ? check(harmless) : harmless;
    },
  };
}

const isTagRule = (rule: ParseRule): rule is TagParseRule => rule.tag !== undefined;

/** False for what must not come in. */
type Check = (attrs: Attrs) => Attrs | false;

const CHECKS = new Map<string, Check>([
  // Their notes, comments and objects stayed behind; here the same number means another one.
  ["footnoteRef", () => false],
  ["comment", () => false],
  ["object", () => false],
  ["hyperlink", (attrs) => SAFE_TARGET.test(attrs.href) && attrs],
  // Only its bytes can be saved, and a page could count who loads the rest.
  ["image", (attrs) => /^data:image\//i.test(attrs.src) && { ...attrs, rId: null }],
  ["math", (attrs) => ({ ...attrs, ommlXml: isPlainEquation(attrs.ommlXml) ? attrs.ommlXml : "" })],
  [
    "field",
    (attrs) => {
      const fieldType = parseFieldType(attrs.instruction ?? "");
      return HARMLESS_FIELDS.has(fieldType) && { ...attrs, fieldType };
    },
  ],
]);

/** They show something of the book itself. Others fetch files or start programs. */
const HARMLESS_FIELDS: ReadonlySet<string> = new Set(
  `PAGE NUMPAGES NUMWORDS NUMCHARS SECTION SECTIONPAGES DATE TIME CREATEDATE SAVEDATE PRINTDATE AUTHOR
  TITLE SUBJECT KEYWORDS COMMENTS REF PAGEREF NOTEREF STYLEREF SEQ TOC`.split(/\s+/),
);

/** These never become part of a style. */
const TEXTS: ReadonlySet<string> = new Set(
  `alias alt author date dateFormat displayText gradientStops href id instruction listItems ommlXml paraId
  placeholder plainText src styleId tag textId title tooltip`.split(/\s+/),
);
/** Words, numbers and colours: without these signs a style can't end, nor name an address. */
const UNSAFE_IN_STYLE = /[;:"'\\/{}]/;

const isHarmless = ([name, value]: [string, unknown]) =>
  TEXTS.has(name) || typeof value !== "string" || !UNSAFE_IN_STYLE.test(value);

/** Whether it holds nothing but mathematics and the formatting of its characters. */
function isPlainEquation(xml: string): boolean {
  const equation = xml ? parseXmlDocument(xml) : undefined;
  return equation !== undefined && isMathematics(equation);
}

function isMathematics(element: XmlElement, isFormatting = false): boolean {
  const isRunFormatting = isFormatting || element.name === "w:rPr";
  return (
    element.name.startsWith(isRunFormatting ? "w:" : "m:") &&
    [...element.attributes].every(isPlainAttribute) &&
    getChildElements(element).every((child) => isMathematics(child, isRunFormatting))
  );
}

/** A prefix could be declared to mean something else. */
function isPlainAttribute([name, value]: [string, string]): boolean {
  if (!name.startsWith("xmlns")) return /^(m|w|xml):/.test(name);
  return Object.entries(NAMESPACES).some(
    ([prefix, namespace]) => name === `xmlns:${prefix}` && value === namespace,
  );
}
