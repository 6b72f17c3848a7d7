/*
 * A toolbar button tells whether the comments sidebar is open and flips it, with both the state
 * and the toggling left to the review of the open document.
 */
import { useSyncExternalStore } from "react";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { ToolbarButton } from "../../../ui/toolbar/ToolbarButton";
import { useOpenDocument } from "../OpenDocument";

export function useIsSidebarShown(): boolean {
  const { review } = useOpenDocument();
  // Narrowed to one boolean, so that a draft being typed does not render its readers again.
  return useSyncExternalStore(review.subscribe, () => review.getSnapshot().showCommentsSidebar);
}

/** For the toolbar. */
export function CommentsToggle() {
  const { review } = useOpenDocument();
  const isShown = useIsSidebarShown();
  return (
    <ToolbarButton
      title="Toggle comments sidebar"
      ariaLabel="Toggle comments sidebar"
      active={isShown}
      onClick={review.toggleSidebar}
    >
      <MaterialSymbol name="comment" size={20} />
    </ToolbarButton>
  );
}
