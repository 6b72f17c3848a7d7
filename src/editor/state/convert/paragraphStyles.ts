/*
 * Answers two questions about a style id for the plugin that it creates: which attributes the
 * style gives, found by converting an empty paragraph that says nothing but its style, and which
 * style comes next. The styles are fetched anew for each answer.
 */
import { NO_STYLES } from "../../../model/definitions";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { createParagraphStylesPlugin } from "../../schema/base/paragraphStyles";
import { paragraphFormattingToAttrs } from "./paragraphToNode";
import { resolverOf } from "./styleResolver";

/** Lets the commands of an editor know the styles of its document. */
export function paragraphStylesPlugin(getStyles: () => StyleDefinitions | undefined) {
  const getResolver = () => resolverOf(getStyles() ?? NO_STYLES);
  return createParagraphStylesPlugin({
    attrsOf(styleId) {
      const formatting = styleId ? { styleId } : undefined;
      const empty = { type: "paragraph", content: [], formatting } as const;
      const { markChange, sectionBreakType, sectionProperties, ...attrs } =
        paragraphFormattingToAttrs(empty, getResolver());
      const { _originalFormatting, _origins, ...ofStyle } = attrs;
      return ofStyle;
    },
    nextOf(styleId) {
      const resolver = getResolver();
      const style = styleId ? resolver.getStyle(styleId) : resolver.getDefaultParagraphStyle();
      // A next style that the document does not define counts as none.
      return style?.next && resolver.hasStyle(style.next) ? style.next : undefined;
    },
  });
}
