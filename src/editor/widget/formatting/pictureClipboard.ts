import type { Node } from "prosemirror-model";
import { Plugin } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { readDataUrl } from "../../../docx/save/newImages";
import { imageAttrs } from "../../schema/base/nodeAttrs";
import { isCopiedText } from "../../schema/clipboard";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import type { OpenDocument } from "../OpenDocument";
import { fitIntoLine, insertImageFile } from "./insertImageFile";
import { readPicture } from "./readPicture";

/**
 * Takes a picture that was copied by itself. Pages often give only the address of theirs: such a picture
 * could not be saved, so it stays out of the text and `warn` says so.
 */
export function createPictureClipboard(
  openDocument: OpenDocument,
  warn: (message: string) => void,
): Plugin {
  const plugin = new Plugin<readonly Node[]>({
    state: {
      init: () => [],
      apply(transaction) {
        const range = transaction.getMeta("paste") && transaction.changedRange();
        return range ? findUnread(transaction.doc, range) : [];
      },
    },
    view: () => ({
      update(view, before) {
        const pictures = plugin.getState(view.state) ?? [];
        if (pictures === plugin.getState(before)) return;
        for (const picture of pictures) adoptPicture(picture, view, openDocument);
      },
    }),
    props: {
      handleDOMEvents: {
        paste(view, event) {
          const file = view.editable && copiedPicture(event.clipboardData);
          if (!file) return false;
          event.preventDefault();
          insertImageFile(openDocument, file, warn);
          return true;
        },
      },
      // However it is pasted, it comes by here.
      transformPastedHTML(html) {
        if (PICTURE_WITHOUT_DATA.test(html) && !isCopiedText(html)) warn(PICTURE_LOST);
        return html;
      },
    },
  });
  return plugin;
}

/** What was just pasted between words from elsewhere comes as text, and without its size. */
function findUnread(doc: Node, { from, to }: { from: number; to: number }): Node[] {
  const pictures: Node[] = [];
  doc.nodesBetween(from, to, (node) => {
    if (node.type.name === "image" && imageAttrs(node).src.startsWith("data:")) pictures.push(node);
  });
  return pictures;
}

async function adoptPicture(pasted: Node, view: EditorView, openDocument: OpenDocument) {
  const { src, width, height } = imageAttrs(pasted);
  const file = readDataUrl(src);
  if (!file) return;
  const type = /^data:([^;,]*)/.exec(src)?.[1] ?? "";
  const read = await readPicture(new Blob([file.data], { type }));
  // A frame stands in the place of one that can't be shown.
  if (!read || view.isDestroyed) return;
  const size = width || height ? {} : fitIntoLine(read, openDocument);
  const attrs = { src: read.picture.address, _picture: read.picture, ...size };
  const { tr } = view.state;
  // The author may have gone on writing meanwhile.
  tr.doc.descendants((node, pos) => {
    if (node === pasted) setNodeAttrs(tr, pos, attrs);
  });
  view.dispatch(tr.setMeta("addToHistory", false));
}

const PICTURE_LOST = "A picture was left out. Copy it by itself, or insert it from a file.";

const PICTURE_WITHOUT_DATA = /<img\b[^>]*\ssrc\s*=\s*["']?(?!["']?data:image\/)/i;

/** Word processors add a picture of the text that was copied. */
const copiedPicture = (data: DataTransfer | null): File | undefined =>
  data?.getData("text/plain")
    ? undefined
    : [...(data?.files ?? [])].find(({ type }) => type.startsWith("image/"));
