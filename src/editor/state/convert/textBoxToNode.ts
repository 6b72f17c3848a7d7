/*
 * Text boxes are gathered from a paragraph's direct runs and each becomes a `textBox` node with
 * converted paragraphs in it. The caller puts these nodes behind the paragraph's own node. Shapes
 * in runs within links or tracked changes are passed over.
 */
import type { Node } from "prosemirror-model";
import type { Paragraph } from "../../../model/paragraph";
import { emuToPixels } from "../../../model/units";
import type { TextBoxAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { rememberBlocks } from "./blockOrigins";
import { cssColor, isTextBox, outlinePixels, pixelsOrAbsent, type TextBox } from "./drawingToNode";
import { convertModelParagraph, inheritedFormatting } from "./paragraphToNode";
import type { StyleResolver } from "./styleResolver";

/** The shapes with text in the paragraph's own runs. */
export const extractTextBoxesFromParagraph = ({ content }: Paragraph): TextBox[] =>
  content.flatMap((item) =>
    item.type === "run"
      ? item.content.flatMap((part) =>
          part.type === "shape" && isTextBox(part.shape) ? part.shape : [],
        )
      : [],
  );

export function convertTextBox(
  { id, size, fill, outline, textBody }: TextBox,
  resolver: StyleResolver | undefined,
): Node {
  const { content, margins = {} } = textBody;
  // Each paragraph is handed over with its node and the formatting it inherits, as body paragraphs
  // are. The comments open in the body are not passed on to the box.
  const paragraphs = rememberBlocks(
    content.map((block) => ({
      block,
      nodes: [convertModelParagraph(block, resolver)],
      inherited: inheritedFormatting(block, resolver),
    })),
  );
  // An attribute left undefined takes the schema's default. An outline without a width, or with
  // width 0, therefore sets none of the three outline attributes, even if it has a colour.
  return schema.nodes.textBox.create(
    {
      width: pixelsOrAbsent(size.width),
      height: pixelsOrAbsent(size.height),
      textBoxId: id,
      fillColor: cssColor(fill?.color),
      ...(outline?.width && {
        outlineWidth: outlinePixels(outline),
        outlineColor: cssColor(outline.color),
        outlineStyle: outline.style ?? "solid",
      }),
      marginTop: marginOf(margins.top),
      marginBottom: marginOf(margins.bottom),
      marginLeft: marginOf(margins.left),
      marginRight: marginOf(margins.right),
      _origins: [{}],
    } satisfies { [Name in keyof TextBoxAttrs]?: TextBoxAttrs[Name] | undefined },
    paragraphs,
  );
}

/** 0 is a margin, too. */
const marginOf = (emu: number | undefined) => (emu === undefined ? undefined : emuToPixels(emu));
