/*
 * Pins down how XML text becomes a tree and goes back to text. Most cases parse a small literal,
 * then check lookups, positions or the text written from the tree. Cases about positions, taken
 * elements and refusals call `parseXml` itself, since `parseXmlDocument` catches the error that it
 * throws.
 */
import { expect, test } from "vitest";
import {
  findChild,
  getAttribute,
  getChildElements,
  getTextContent,
  parseBooleanElement,
  parseNumericAttribute,
  parseXml,
  parseXmlDocument,
  serializeElement,
  serializeStandalone,
  type XmlElement,
} from "./xml";

function parse(text: string): XmlElement {
  const root = parseXmlDocument(text);
  if (!root) throw new Error("The text does not parse.");
  return root;
}

test("elements are found under any prefix, attributes only under their own or none", () => {
  const parent = parse(`<w:p><w14:body x:val="1"/><w:body w:val="" val="2"/><w:c val="3"/></w:p>`);
  expect(findChild(parent, "body")?.name).toBe("w14:body");
  // An empty `w:val` still wins over the bare `val="2"`, because the fallback applies only to a
  // missing attribute.
  expect(getChildElements(parent).map((child) => getAttribute(child, "w", "val"))).toEqual([
    undefined,
    "",
    "3",
  ]);
});

// Switch values are compared by exact case, so "False" counts as on.
test.each([
  ["", true, undefined],
  [`w:val=""`, true, undefined],
  [`w:val="off"`, false, undefined],
  [`w:val="False"`, true, undefined],
  [`w:val="12.7"`, true, 12],
  [`w:val=" -5pt"`, true, -5],
])("<w:x %s/> is %s as a switch and %s as a number", (attribute, isOn, value) => {
  const element = parse(`<w:x ${attribute}/>`);
  expect(parseBooleanElement(element)).toBe(isOn);
  expect(parseNumericAttribute(element, "w", "val")).toBe(value);
});

test("positions count in the text as written, whatever its parser makes of it", () => {
  // The emoji counts as two UTF-16 units, and `\r\n` and `&amp;` keep their written length. A
  // decoded copy would shift every position behind them.
  const text =
    `<?xml version="1.0"?>\r\n<!-- <p> -->\r\n<a t="1 > 0">😀\r\n&#x1F600;&amp;<b\r\n c="&lt;"\r/>` +
    `<d>𝒳</d ><![CDATA[<e/>]]><e>\r</e></a>`;
  const [root] = getChildElements(parseXml(text));
  const pieces = getChildElements(root).map(({ start, contentStart, contentEnd, end }) => [
    text.slice(start, end),
    text.slice(contentStart, contentEnd),
  ]);
  expect(pieces).toEqual([
    [`<b\r\n c="&lt;"\r/>`, ""],
    ["<d>𝒳</d >", "𝒳"],
    ["<e>\r</e>", "\r"],
  ]);
  expect(text.slice(root?.start)).toMatch(/^<a t.*<\/a>$/s);
});

test("an element taken while reading is not in the tree", () => {
  const taken: string[] = [];
  // `c` is offered before `b` ends and is declined, so it is still inside `b` when that is taken.
  const root = parseXml("<a><b><c/></b><b/></a>", (element) => {
    if (element.localName !== "b") return false;
    taken.push(serializeElement(element));
    return true;
  });
  expect(taken).toEqual(["<b><c/></b>", "<b/>"]);
  expect(getChildElements(root).map(serializeElement)).toEqual(["<a/>"]);
});

test("a written element says the same when it is read again", () => {
  const text = `<w:t a="&quot;&lt;&amp;&#10;&#9;'"> x &gt;&#13; <![CDATA[<&]]><b/></w:t>`;
  const element = parse(text);
  expect(serializeElement(element)).toBe(text);
  // The CDATA section survives writing but adds nothing to the text content.
  expect(getTextContent(element)).toBe(" x >\r ");
});

test("a standalone element declares the prefixes that it uses, and no others", () => {
  const root = parse(`
    <r xmlns:a="urn:a" xmlns:b="urn:b" xmlns:c="urn:c" xmlns:d="urn:d" xmlns:e="urn:old">
      <a:x xmlns:e="urn:e"><a:y Requires="c" b:z="1"><e:q xmlns:f="urn:f" f:g=""/></a:y></a:x>
    </r>`);
  // `e` gets "urn:e" from the nearest ancestor, not "urn:old". `c` counts through `Requires`
  // alone, `d` is unused, and `f` is declared further in.
  const element = findChild(findChild(root, "x"), "y");
  expect(element && serializeStandalone(element)).toBe(
    `<a:y xmlns:a="urn:a" xmlns:b="urn:b" xmlns:c="urn:c" xmlns:e="urn:e" Requires="c" b:z="1">` +
      `<e:q xmlns:f="urn:f" f:g=""/></a:y>`,
  );
});

// The document type is skipped whole, so `&e;` has no meaning when the text is decoded.
test.each([
  ["an element without an end", "<a><b></a>"],
  ["an entity of its own", `<!DOCTYPE a [<!ENTITY e SYSTEM "file:///etc/passwd">]><a>&e;</a>`],
])("refuses %s", (_what, text) => expect(() => parseXml(text)).toThrow("malformed XML"));
