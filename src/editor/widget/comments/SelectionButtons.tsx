import "./SelectionButtons.css";
import { useEffect, useSyncExternalStore } from "react";
import { Button } from "../../../ui/Button";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { moveInToolbar } from "../../../ui/moveFocus";
import { Tooltip } from "../../../ui/Tooltip";
import { useOpenDocument } from "../OpenDocument";

/** From one button to the next, in pixels. */
const DISTANCE = 34;

/** What can be done with the selected words, at the edge of their page: on it while there are notes beside it. */
export function SelectionButtons({ canAddObject }: { canAddObject: boolean }) {
  const { selection, review, contentElement } = useOpenDocument();
  const place = useSyncExternalStore(
    selection.subscribe,
    () => selection.getSnapshot().floatingCommentBtn,
  );
  const { isAddingComment, isReady, showCommentsSidebar } = useSyncExternalStore(
    review.subscribe,
    review.getSnapshot,
  );
  const isShown = place !== null;
  useEffect(() => {
    if (!isShown) return;
    // The pages glide to another place when the sidebar opens, and to another size.
    const follow = ({ target }: TransitionEvent) => {
      if (target instanceof Element && target.matches(".paged-editor__viewport")) {
        selection.report();
      }
    };
    contentElement?.addEventListener("transitionend", follow);
    return () => contentElement?.removeEventListener("transitionend", follow);
  }, [isShown, contentElement, selection]);
  if (!place || isAddingComment) return null;
  const buttons = [
    // Before the file is read to its end, its comments would take the place of a new one.
    ...(isReady ? [{ label: "Add comment", icon: "add_comment", act: review.startComment }] : []),
    ...(canAddObject ? [{ label: "Add object", icon: "person_add", act: review.startObject }] : []),
  ];
  const firstPlace = showCommentsSidebar ? 0.5 - buttons.length : 0;
  return (
    <div role="toolbar" aria-label="Selected text" onKeyDown={moveInToolbar}>
      {buttons.map(({ label, icon, act }, index) => (
        // F6 leads to the first one, and the arrow keys on.
        <Tooltip key={label} content={index === 0 ? `${label} (F6)` : label} delayMs={300}>
          <Button
            size="icon-sm"
            className="docx-selection-button"
            aria-label={label}
            style={{ top: place.top, left: place.left + (firstPlace + index) * DISTANCE }}
            onMouseDown={(event) => {
              event.preventDefault(); // the text keeps its selection
              event.stopPropagation();
              act();
            }}
            // A click that comes from a key has no count.
            onClick={({ detail }) => detail === 0 && act()}
          >
            <MaterialSymbol name={icon} size={16} />
          </Button>
        </Tooltip>
      ))}
    </div>
  );
}
