import type { OpenDocument } from "../OpenDocument";
import { getTextWidth } from "../page/getTextWidth";

/** Nearly the width between the margins of a Letter page. */
const MAX_WIDTH_PX = 612;

/** Puts a picture at the selection's start. A file that is none is left alone. */
export async function insertImageFile(open: OpenDocument, file: File): Promise<void> {
  const view = open.getActiveEditorView();
  const image = view && (await readImage(file));
  if (!image || view.isDestroyed || open.props.readOnly) return;
  const { state } = view;
  const node = state.schema.nodes.image?.create({
    src: image.src,
    alt: file.name,
    ...fitWidth(image, Math.min(MAX_WIDTH_PX, getTextWidth(open))),
    rId: `rId_img_${Date.now()}`,
    wrapType: "inline",
    displayMode: "inline",
  });
  if (!node) return;
  view.dispatch(state.tr.insert(state.selection.from, node).scrollIntoView());
  open.focusActiveEditor();
}

async function readImage(file: File): Promise<HTMLImageElement | null> {
  try {
    const image = new Image();
    image.src = await readAsDataUrl(file);
    await image.decode();
    return image;
  } catch {
    return null;
  }
}

const readAsDataUrl = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

function fitWidth({ naturalWidth: width, naturalHeight: height }: HTMLImageElement, most: number) {
  return width > most
    ? { width: most, height: Math.round((height * most) / width) }
    : { width, height };
}
