import { formatNumber } from "../../../model/listMarkers";
import { plainParagraphs } from "../../../model/plainParagraphs";

/** Emphasis, and whether line ends, tabs and several spaces count. */
const KEPT_STYLES = [
  "font-style",
  "font-weight",
  "text-decoration-line",
  "vertical-align",
  "white-space",
];
/** Where links lead, the shape of tables, and pictures. */
const KEPT_ATTRIBUTES = new Set(["href", "colspan", "rowspan", "src", "alt"]);

const BLOCKS =
  "address, article, blockquote, dd, div, dl, dt, h1, h2, h3, h4, h5, h6, hr, li, ol, p, pre, section, table, td, th, ul";
const AS_WRITTEN = 'pre, [style*="white-space: pre"]';

/** An editor's comments with their numbers in the text, and what browsers put behind it all. */
const ADDED = '.msocomanchor, [style*="mso-element:comment-list"], .Apple-interchange-newline';
/** They stand for spaces and tabs, which HTML does not show. */
const SPACES =
  '.Apple-converted-space, [style*="mso-spacerun"], [style*="mso-tab-count"], [style*="mso-list:Ignore"]';

/** HTML from another program without its looks: words with their emphasis, in the paragraphs that they had. */
export function withEmphasisOnly(html: string): string {
  const page = new DOMParser().parseFromString(html, "text/html");
  const { body } = page;
  for (const element of body.querySelectorAll(ADDED)) element.remove();
  for (const element of body.querySelectorAll<HTMLElement>(SPACES)) restoreSpaces(element);
  applyStyleSheets(page);
  // A single item can be a part of a sentence here.
  if (body.querySelectorAll("li").length > 1) {
    for (const list of body.querySelectorAll("ol, ul")) writeMarkers(list);
  }
  for (const element of body.querySelectorAll<HTMLElement>("*")) removeLooks(element);
  for (const picture of body.querySelectorAll("img")) {
    if (/^\p{Extended_Pictographic}/u.test(picture.alt)) picture.replaceWith(picture.alt);
  }

  for (const block of body.querySelectorAll(BLOCKS)) {
    if (isEmptyLine(block)) block.replaceChildren(...(block.matches("p") ? [] : [paragraph()]));
  }
  for (const lineBreak of body.querySelectorAll("br")) {
    const before = lineBreak.previousSibling;
    if (before instanceof Element && before.matches(BLOCKS)) lineBreak.replaceWith(paragraph());
  }
  for (const element of body.querySelectorAll(`${AS_WRITTEN}, :is(${AS_WRITTEN}) *`)) {
    for (const child of [...element.childNodes]) {
      if (child instanceof Text) restoreLines(child, element.closest(BLOCKS) ?? body);
    }
  }
  return body.innerHTML;
}

function restoreSpaces(element: HTMLElement): void {
  const style = element.getAttribute("style") ?? "";
  const text = element.textContent.replaceAll("\u00a0", " ");
  const [, tabs] = /mso-tab-count:\s*(\d+)/.exec(style) ?? [];
  const marker = style.includes("mso-list") && text.trim();
  if (tabs) element.textContent = "\t".repeat(Number(tabs));
  // Bullets are signs of a font that does not come along.
  else if (marker) element.textContent = `${marker.length > 1 ? marker : "•"}\t`;
  else element.textContent = text;
  element.style.whiteSpace = "pre";
}

/** The numbers of a list belong to its words. Word processors write them into the text as well. */
function writeMarkers(list: Element): void {
  const { start = null, type = "" } = list instanceof HTMLOListElement ? list : {};
  for (const [index, item] of list.querySelectorAll<HTMLElement>(":scope > li").entries()) {
    const kind = item.style.listStyleType || type;
    if (kind === "none") continue;
    const format = NUMBER_FORMATS.get(kind) ?? "decimal";
    const marker = document.createElement("span");
    marker.textContent = start === null ? "•\t" : `${formatNumber(start + index, format)}.\t`;
    marker.style.whiteSpace = "pre";
    const line = item.querySelector("p") ?? item;
    if (line.firstChild instanceof Text) line.firstChild.data = line.firstChild.data.trimStart();
    line.prepend(marker);
  }
}

/** By the names that HTML and its styles have for them. */
const NUMBER_FORMATS = new Map([
  ["a", "lowerLetter"],
  ["lower-alpha", "lowerLetter"],
  ["A", "upperLetter"],
  ["upper-alpha", "upperLetter"],
  ["i", "lowerRoman"],
  ["lower-roman", "lowerRoman"],
  ["I", "upperRoman"],
  ["upper-roman", "upperRoman"],
]);

/** Word processors say there that thoughts are in italics, or letters. Links are known without. */
function applyStyleSheets({ styleSheets, body }: Document): void {
  const rules = [...styleSheets].flatMap((sheet) => [...sheet.cssRules]);
  for (const rule of rules.reverse()) {
    if (!(rule instanceof CSSStyleRule) || /link/i.test(rule.selectorText)) continue;
    const styles = readKeptStyles(rule.style);
    if (styles.length === 0) continue;
    for (const { style } of body.querySelectorAll<HTMLElement>(rule.selectorText)) {
      for (const [name, value] of styles) {
        if (!style.getPropertyValue(name)) style.setProperty(name, value);
      }
    }
  }
}

function removeLooks(element: HTMLElement): void {
  const styles = readKeptStyles(element.style);
  for (const { name, value } of [...element.attributes]) {
    // The place in the other text stayed behind.
    if (!KEPT_ATTRIBUTES.has(name) || value.startsWith("#")) element.removeAttribute(name);
  }
  for (const [name, value] of styles) element.style.setProperty(name, value);
}

const readKeptStyles = (style: CSSStyleDeclaration) =>
  KEPT_STYLES.flatMap((name) => {
    const value = style?.getPropertyValue(name);
    return value ? [[name, value] as const] : [];
  });

/** Programs write one with a line break or a space, since others would leave it out. */
const isEmptyLine = (block: Element) =>
  !block.textContent.trim() &&
  !block.querySelector(`${BLOCKS}, img`) &&
  (block.textContent.includes("\u00a0") || block.querySelector("br") !== null);

/** Chats and text files have no other paragraphs than their lines. */
function restoreLines(text: Text, block: Element): void {
  const isWhole = block.textContent === text.data && !block.matches("p");
  const lines = isWhole ? plainParagraphs(text.data) : [text.data];
  const pieces = lines.map((line) =>
    line.split(/(\t)/).map((part) => (part === "\t" ? tab() : part)),
  );
  if (lines.length > 1) text.replaceWith(...pieces.map((line) => paragraph(...line)));
  else text.replaceWith(...pieces.flat());
}

const paragraph = (...content: (Node | string)[]) => makeElement("p", content);
/** As the editor writes it. */
const tab = () => makeElement("span", ["\t"], "docx-tab");

function makeElement(name: string, content: (Node | string)[], className?: string): HTMLElement {
  const element = document.createElement(name);
  if (className) element.className = className;
  element.append(...content);
  return element;
}
