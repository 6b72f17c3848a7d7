import { twipsToPixels } from "../../../model/units";
import { cursorParagraphAttrs, setParagraphAttrs } from "../../schema/base/selectedParagraphs";
import type { OpenDocument } from "../OpenDocument";
import { getLineWidth } from "../page/getTextWidth";
import { readPicture } from "./readPicture";

/** Nearly the width between the margins of a Letter page. */
const MAX_WIDTH_PX = 612;

/** Puts a picture at the selection's start. `warn` tells the author why there is none. */
export async function insertImageFile(
  openDocument: OpenDocument,
  file: File,
  warn: (message: string) => void,
): Promise<void> {
  const view = openDocument.getActiveEditorView();
  const read = await readPicture(file);
  if (!read) warn(`“${file.name}” can't be shown. Save it as PNG or JPEG, and insert that.`);
  if (!read || !view || view.isDestroyed || openDocument.props.readOnly) return;
  const { state } = view;
  const { $from } = state.selection;
  const { indentFirstLine, hangingIndent } = cursorParagraphAttrs(state) ?? {};
  // Alone in its paragraph it stands where the lines of the text begin, not where a paragraph does.
  const indent = !hangingIndent && $from.parent.content.size === 0 ? (indentFirstLine ?? 0) : 0;
  const node = state.schema.nodes.image?.create({
    src: read.picture.address,
    _picture: read.picture,
    alt: file.name,
    ...fitIntoLine(read, openDocument, twipsToPixels(indent)),
    rId: `rId_img_${Date.now()}`,
    wrapType: "inline",
    displayMode: "inline",
  });
  if (!node) return;
  const tr = state.tr.insert($from.pos, node);
  if (indent > 0) setParagraphAttrs(tr, $from.before(), { indentFirstLine: 0 });
  view.dispatch(tr.scrollIntoView());
  openDocument.focusActiveEditor();
}

/** The size of a picture, or less where the line with the caret, and so many pixels more, has no room for it. */
export function fitIntoLine(
  { width, height }: { width: number; height: number },
  openDocument: OpenDocument,
  indent = 0,
): { width: number; height: number } {
  const most = Math.min(MAX_WIDTH_PX, Math.floor(getLineWidth(openDocument) + indent));
  return width > most
    ? { width: most, height: Math.round((height * most) / width) }
    : { width, height };
}
