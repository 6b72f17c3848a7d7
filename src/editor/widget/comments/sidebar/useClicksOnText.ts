import { type RefObject, useEffect, useEffectEvent } from "react";
import { readPositions } from "../../../paged/geometry/paintedRuns";
import { ownerOf } from "../anchors";

/** What a click on the pages has hit; nothing where there is only text. */
interface ClickedText {
  commentId?: number;
  /** Where the changed text begins. */
  changePos?: number;
}

/** Hears the clicks in the root element of the pages, save for those in the sidebar. */
export function useClicksOnText(
  root: RefObject<HTMLElement | null> | undefined,
  onClick: (clicked: ClickedText) => void,
): void {
  const handleClick = useEffectEvent(({ target }: MouseEvent) => {
    if (!(target instanceof Element) || target.closest(".docx-comments-sidebar")) return;
    const commented = target.closest<HTMLElement>(".paged-editor__pages [data-comment-id]");
    const changed =
      target.closest<HTMLElement>(".docx-insertion[data-revision-id]") ??
      target.closest<HTMLElement>(".docx-deletion[data-revision-id]");
    onClick({
      ...(commented && { commentId: ownerOf(Number(commented.dataset.commentId)) }),
      ...(changed && { changePos: readPositions(changed).start }),
    });
  });
  useEffect(() => {
    const element = root?.current;
    const handle = (event: MouseEvent) => handleClick(event);
    element?.addEventListener("click", handle);
    return () => element?.removeEventListener("click", handle);
  }, [root]);
}
