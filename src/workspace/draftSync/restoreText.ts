import { Transform } from "prosemirror-transform";
import { repackDocx } from "../../docx/save/repackDocx";
import { fromProseDoc } from "../../editor/state/convert/fromProseDoc";
import { toProseDoc } from "../../editor/state/convert/toProseDoc";
import { changeAnchors, dropPending } from "../../editor/widget/comments/anchors";
import { parseDocx, toArrayBuffer } from "../../model/read/parseDocx";
import type { SafetyCopy } from "./safetyCopies";
import { applyChanges } from "./textChanges";

/** The DOCX that the author would have saved last. Fails for a damaged copy. */
export async function restoreText({ docx: copy, changes }: SafetyCopy): Promise<ArrayBuffer> {
  const docx = await toArrayBuffer(copy);
  // The changes name pictures as the editor does.
  const document = await parseDocx(docx, { preloadFonts: false, keepsPicturesPacked: true });
  if (!changes) return docx;
  const text = applyChanges(toProseDoc(document, { styles: document.package.styles }), changes);
  // A comment that was still being written has left its marks.
  const { doc } = changeAnchors(new Transform(text), dropPending);
  return repackDocx(fromProseDoc(doc, document));
}
