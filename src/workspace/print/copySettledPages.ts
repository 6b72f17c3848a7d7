import { copyPages } from "../../editor/widget/page/printPages";
import { type PagesContainer, setPinnedPages } from "../../layout/paint/renderPages";
import { pause } from "../../model/pause";
import { picturesShown } from "../../model/showPicture";

/** A copy of all pages, once they are painted with every face of every font that they use. */
export async function copySettledPages(pages: PagesContainer): Promise<HTMLElement> {
  do {
    // A face is fetched only when something is painted in it.
    setPinnedPages(
      pages,
      [...pages.children].map((_page, index) => index),
      "print",
    );
    await pause();
    await picturesShown();
    await document.fonts.ready;
    // The pages are laid out again when the fonts have been announced, right after that.
    await pause();
  } while (document.fonts.status === "loading");
  return copyPages(pages);
}
