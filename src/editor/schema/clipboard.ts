import {
  type Attrs,
  type DOMOutputSpec,
  DOMParser,
  DOMSerializer,
  type Fragment,
  type Mark,
  type Node,
} from "prosemirror-model";
import { findPicture } from "../../model/read/packedPictures";
import { remember } from "../../model/remember";
import { NO_PICTURE } from "../../model/showPicture";
import { distrust } from "./input/foreignRules";
import { schema } from "./schema";

// What is copied in the editor comes back the same when it is pasted, also what its HTML does not
// show: each element bears a label with the type and the attributes of its node or mark.

const LABEL = "data-copied";

/**
 * Only HTML with the secret of the latest copy is trusted: labels from elsewhere could hold anything.
 * Each copy has its own, since every page into which it is pasted gets to know it.
 */
const SECRET_LABEL = "data-copy";
/** All windows of the program share it, so that text can go from one to another. */
const SECRET_STORE = "quillet.clipboardSecret";
let ownSecret = "";

function renewSecret(): string {
  ownSecret = crypto.getRandomValues(new BigUint64Array(2)).join("");
  try {
    localStorage.setItem(SECRET_STORE, ownSecret);
  } catch {
    // Where nothing may be stored each window has its own.
  }
  return ownSecret;
}

function latestSecret(): string {
  try {
    return localStorage.getItem(SECRET_STORE) ?? ownSecret;
  } catch {
    return ownSecret;
  }
}

/** Whether HTML in the clipboard comes from a manuscript, and can be pasted with its formatting. */
export function isCopiedText(html: string): boolean {
  const secret = latestSecret();
  return secret !== "" && html.includes(secret);
}

class ClipboardSerializer extends DOMSerializer {
  private secret = "";

  /** Whether this is what was written last. */
  hasWritten = (html: string) => this.secret !== "" && html.includes(this.secret);

  override serializeFragment(
    content: Fragment,
    options?: { document?: Document },
    target?: HTMLElement | DocumentFragment,
  ) {
    if (!target) roomForPictures = MOST_PICTURES;
    const copy = super.serializeFragment(content, options, target);
    // With a target, it is the content of an element within the copy.
    if (target) return copy;
    this.secret = renewSecret();
    copy.firstElementChild?.setAttribute(SECRET_LABEL, this.secret);
    copy.firstElementChild?.setAttribute(VALUES_LABEL, JSON.stringify([...writtenValues.keys()]));
    writtenValues.clear();
    writtenMarks.clear();
    for (const note of copy.querySelectorAll(NOTE_NUMBER)) innermostIn(note).textContent = "";
    // In HTML the last line break of a paragraph does not count.
    for (const lineBreak of copy.querySelectorAll("p > br:last-child")) {
      if (!lineBreak.nextSibling) lineBreak.after(lineBreak.cloneNode());
    }
    return copy;
  }
}

/** Other programs would show the id that stands there. Here it is in the label too. */
const NOTE_NUMBER = `[${LABEL}^="footnoteRef "]`;

const innermostIn = (element: Element): Element =>
  element.firstElementChild ? innermostIn(element.firstElementChild) : element;

/** Copied HTML with the ids that a copy leaves out. */
export function withNoteNumbers(html: string): string {
  if (!html.includes(`${LABEL}="footnoteRef `)) return html;
  const { body } = new window.DOMParser().parseFromString(html, "text/html");
  for (const note of body.querySelectorAll<HTMLElement>(NOTE_NUMBER)) {
    innermostIn(note).textContent = note.dataset.id ?? "";
  }
  return body.innerHTML;
}

const nodes = DOMSerializer.nodesFromSchema(schema);
for (const [name, render] of Object.entries(nodes)) {
  nodes[name] = (node) => withLabel(node, render(withOwnData(node)));
}
const marks = DOMSerializer.marksFromSchema(schema);
for (const [name, render] of Object.entries(marks)) {
  marks[name] = (mark, inline) => {
    const known = writtenMarks.get(mark);
    if (known) return known.cloneNode() as Element;
    const element = DOMSerializer.renderSpec(document, withLabel(mark, render(mark, inline)));
    const dom = element.dom as Element;
    // One that is still empty is the same for the next text that looks so.
    if (!dom.firstChild) writtenMarks.set(mark, dom.cloneNode() as Element);
    return { ...element, dom };
  };
}
export const createClipboardSerializer = () => new ClipboardSerializer(nodes, marks);

/** Bytes. No text is long enough for more, and without a text nothing would be copied at all. */
const MOST_PICTURES = 2 ** 28;
let roomForPictures = 0;

/** Elsewhere nobody knows the addresses of this page. */
function withOwnData(node: Node): Node {
  const picture = findPicture(node.attrs.src);
  if (!picture) return node;
  roomForPictures -= picture.packed.uncompressedSize;
  const src = roomForPictures < 0 ? NO_PICTURE : picture.dataUrl;
  return node.type.create({ ...node.attrs, src });
}

/**
 * The first element has a list of values that are records, such as the formatting of a style: thousands of labels
 * would repeat them. Here each has its place there, as long as a copy is being written.
 */
const VALUES_LABEL = "data-copied-values";
const writtenValues = new Map<string, number>();
const writtenMarks = new Map<Mark, Element>();
const writeValue = remember((value: object) => JSON.stringify(value));

function withLabel({ type, attrs }: Node | Mark, description: DOMOutputSpec): DOMOutputSpec {
  const specs = type.spec.attrs;
  if (!specs) return description;
  const element = DOMSerializer.renderSpec(document, description);
  const plain: Record<string, unknown> = {};
  const places: Record<string, number> = {};
  for (const [name, value] of Object.entries(attrs)) {
    if (value === specs[name]?.default) continue;
    if (typeof value === "object" && value !== null) {
      const written = writeValue(value);
      places[name] = writtenValues.get(written) ?? writtenValues.size;
      writtenValues.set(written, places[name]);
    } else plain[name] = value;
  }
  element.dom.setAttribute(LABEL, `${type.name} ${JSON.stringify([plain, places])}`);
  return element;
}

export const clipboardParser = new DOMParser(schema, [
  ...Object.keys(nodes).map((node) => ({ node, ...labelRule(node) })),
  ...Object.keys(marks).map((mark) => ({ mark, ...labelRule(mark) })),
  ...DOMParser.fromSchema(schema).rules.map(distrust),
]);

function labelRule(name: string) {
  const start = `${name} `;
  return {
    tag: `[${LABEL}^="${start}"]`,
    getAttrs(element: HTMLElement) {
      const [plain, places] = JSON.parse(element.getAttribute(LABEL)?.slice(start.length) ?? "");
      const attrs = { ...plain };
      const values = readValues(element.ownerDocument);
      for (const [name, place] of Object.entries<number>(places)) attrs[name] = values[place];
      return name === "image" ? withPicture(attrs, element) : attrs;
    },
  };
}

/** Another window has only what came with the text. */
function withPicture(attrs: Attrs, element: HTMLElement): Attrs {
  const _picture = findPicture(attrs.src);
  return _picture ? { ...attrs, _picture } : { ...attrs, src: element.getAttribute("src") };
}

/** Each paste has a document of its own. */
const readValues = remember((pasted: Document): readonly unknown[] => {
  const list = pasted.querySelector(`[${VALUES_LABEL}]`)?.getAttribute(VALUES_LABEL);
  return JSON.parse(list ?? "[]").map((value: string) => JSON.parse(value));
});
