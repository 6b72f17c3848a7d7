import {
  type DOMOutputSpec,
  DOMParser,
  DOMSerializer,
  type Mark,
  type Node,
} from "prosemirror-model";
import { schema } from "./schema";

// What is copied in the editor comes back the same when it is pasted, also what its HTML does not
// show: each element bears a label with the type and the attributes of its node or mark.

const LABEL = "data-copied";

/** Begins every label. HTML from elsewhere does not know it: its attributes could hold anything. */
const SECRET = findSecret();

/** All windows of the program share it, so that text can go from one to another. */
function findSecret(): string {
  const name = "quillet.clipboardSecret";
  const random = crypto.getRandomValues(new BigUint64Array(1)).join();
  try {
    const secret = localStorage.getItem(name) ?? random;
    localStorage.setItem(name, secret);
    return secret;
  } catch {
    // Where nothing may be stored each window has its own.
    return random;
  }
}

const nodes = DOMSerializer.nodesFromSchema(schema);
for (const [name, render] of Object.entries(nodes)) {
  nodes[name] = (node) => withLabel(node, render(node));
}
const marks = DOMSerializer.marksFromSchema(schema);
for (const [name, render] of Object.entries(marks)) {
  marks[name] = (mark, inline) => withLabel(mark, render(mark, inline));
}
export const clipboardSerializer = new DOMSerializer(nodes, marks);

/** Whether HTML in the clipboard comes from a manuscript, and can be pasted with its formatting. */
export const isCopiedText = (html: string): boolean => html.includes(SECRET);

function withLabel({ type, attrs }: Node | Mark, description: DOMOutputSpec): DOMOutputSpec {
  const specs = type.spec.attrs;
  if (!specs) return description;
  const element = DOMSerializer.renderSpec(document, description);
  const set = Object.entries(attrs).filter(([name, value]) => value !== specs[name]?.default);
  const label = startOfLabel(type.name) + JSON.stringify(Object.fromEntries(set));
  element.dom.setAttribute(LABEL, label);
  return element;
}

const startOfLabel = (name: string) => `${SECRET} ${name} `;

export const clipboardParser = new DOMParser(schema, [
  ...Object.keys(nodes).map((node) => ({ node, ...labelRule(node) })),
  ...Object.keys(marks).map((mark) => ({ mark, ...labelRule(mark) })),
  ...DOMParser.fromSchema(schema).rules,
]);

function labelRule(name: string) {
  const start = startOfLabel(name);
  return {
    tag: `[${LABEL}^="${start}"]`,
    getAttrs: (element: HTMLElement) =>
      JSON.parse(element.getAttribute(LABEL)?.slice(start.length) ?? "{}"),
  };
}
