import { Plugin } from "prosemirror-state";
import { isCopiedText } from "../../schema/clipboard";
import type { OpenDocument } from "../OpenDocument";
import { insertImageFile } from "./insertImageFile";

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
  return new Plugin({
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
}

const PICTURE_LOST = "A picture was left out. Copy it by itself, or insert it from a file.";

const PICTURE_WITHOUT_DATA = /<img\b[^>]*\ssrc\s*=\s*["']?(?!["']?data:image\/)/i;

/** Word processors add a picture of the text that was copied. */
const copiedPicture = (data: DataTransfer | null): File | undefined =>
  data?.getData("text/plain")
    ? undefined
    : [...(data?.files ?? [])].find(({ type }) => type.startsWith("image/"));
