import { type MarkSpec, type NodeSpec, Schema } from "prosemirror-model";
import type { EditorSchema } from "./base/editorSchema";

type Specs<Spec> = Readonly<Record<string, Spec>>;

const built: { nodes: Specs<NodeSpec>; marks: Specs<MarkSpec>; schema: EditorSchema }[] = [];

/**
 * The same specs give the same schema. The toolkit tells node and mark types apart by identity, so
 * the commands of one editor would not recognise the marks of a document built for another.
 */
export function createSchema(nodes: Specs<NodeSpec>, marks: Specs<MarkSpec>): EditorSchema {
  const same = built.find((one) => sameSpecs(one.nodes, nodes) && sameSpecs(one.marks, marks));
  if (same) return same.schema;
  const schema: EditorSchema = new Schema({ nodes, marks });
  built.push({ nodes, marks, schema });
  return schema;
}

function sameSpecs<Spec>(a: Specs<Spec>, b: Specs<Spec>): boolean {
  const names = Object.keys(a);
  return names.join() === Object.keys(b).join() && names.every((name) => a[name] === b[name]);
}
