import type { Node } from "prosemirror-model";
import { Plugin } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { imageAttrs } from "../../schema/base/nodeAttrs";
import { isCopiedText } from "../../schema/clipboard";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import type { OpenDocument } from "../OpenDocument";
import { fitIntoLine, insertImageFile } from "./insertImageFile";

/**
 * Takes a picture that was copied by itself. Pages often give only the address of theirs: such a picture
 * could not be saved, so it stays out of the text and `warn` says so.
 */
export function createPictureClipboard(
  openDocument: OpenDocument,
  warn: (message: string) => void,
): Plugin {
  const reportLost = (data: DataTransfer | null) => {
    const html = data?.getData("text/html") ?? "";
    if (PICTURE_WITHOUT_DATA.test(html) && !isCopiedText(html)) warn(PICTURE_LOST);
    return false;
  };
  const plugin = new Plugin<readonly Node[]>({
    state: {
      init: () => [],
      apply(transaction) {
        const range = transaction.getMeta("paste") && transaction.changedRange();
        return range ? findUnsized(transaction.doc, range) : [];
      },
    },
    view: () => ({
      update(view, before) {
        const pictures = plugin.getState(view.state) ?? [];
        if (pictures === plugin.getState(before)) return;
        for (const picture of pictures) giveSize(picture, view, openDocument);
      },
    }),
    props: {
      handleDOMEvents: {
        paste(view, event) {
          const file = view.editable && copiedPicture(event.clipboardData);
          if (!file) return reportLost(event.clipboardData);
          event.preventDefault();
          insertImageFile(openDocument, file, warn);
          return true;
        },
        drop: (_view, event) => reportLost(event.dataTransfer),
      },
    },
  });
  return plugin;
}

/** What was just pasted between words from elsewhere comes without its size. */
function findUnsized(doc: Node, { from, to }: { from: number; to: number }): Node[] {
  const pictures: Node[] = [];
  doc.nodesBetween(from, to, (node) => {
    if (node.type.name !== "image") return;
    const { width, height } = imageAttrs(node);
    if (!width && !height) pictures.push(node);
  });
  return pictures;
}

async function giveSize(picture: Node, view: EditorView, openDocument: OpenDocument) {
  const image = new Image();
  image.src = imageAttrs(picture).src;
  const isShown = await image.decode().then(
    () => true,
    () => false, // a frame stands in its place
  );
  if (!isShown || view.isDestroyed) return;
  const { tr } = view.state;
  const { naturalWidth: width, naturalHeight: height } = image;
  // The author may have gone on writing meanwhile.
  tr.doc.descendants((node, pos) => {
    if (node === picture) setNodeAttrs(tr, pos, fitIntoLine({ width, height }, openDocument));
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
