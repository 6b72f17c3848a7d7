import type { Attrs, ParseRule, TagParseRule } from "prosemirror-model";
import { SAFE_TARGET } from "../marks/referenceMarks";

// What is pasted from elsewhere must neither load nor run anything, here or in the saved file. Of its attributes
// only addresses are left by then (`withEmphasisOnly`).

/** The same rule for HTML from elsewhere. What it does not take stays as plain text. */
export function distrust(rule: ParseRule): ParseRule {
  if (!isTagRule(rule) || !rule.getAttrs) return rule;
  const { getAttrs } = rule;
  const check = CHECKS.get(rule.node ?? rule.mark ?? "");
  if (!check) return rule;
  return {
    ...rule,
    getAttrs(element: HTMLElement) {
      const attrs = getAttrs(element);
      return attrs && check(attrs);
    },
  };
}

const isTagRule = (rule: ParseRule): rule is TagParseRule => rule.tag !== undefined;

/** False for what must not come in. */
type Check = (attrs: Attrs) => Attrs | false;

const CHECKS = new Map<string, Check>([
  ["hyperlink", (attrs) => SAFE_TARGET.test(attrs.href) && attrs],
  // Only its bytes can be saved, and a page could count who loads the rest.
  ["image", (attrs) => /^data:image\//i.test(attrs.src) && attrs],
]);
