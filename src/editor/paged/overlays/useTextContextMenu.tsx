import { type MouseEvent, useCallback, useState } from "react";
import type { MenuEntry } from "../../../ui/menu/Menu";
import { OTHER_PARTS } from "../input/pagesMouse";
import type { PagedView } from "../pipeline/PagedView";
import { runTextContextCommand } from "./runTextContextCommand";
import { TextContextMenu, type TextContextMenuState } from "./TextContextMenu";

/** The menu of a right click on the pages, and the handler that opens it. */
export function useTextContextMenu(paged: PagedView) {
  const [textContextMenu, setTextContextMenu] = useState<TextContextMenuState | null>(null);
  const close = useCallback(() => setTextContextMenu(null), []);

  const handlePagesContextMenu = (event: MouseEvent) => {
    const { target, clientX, clientY, nativeEvent } = event;
    if (!paged.state || !(target instanceof Element)) return;
    if (target.closest(OTHER_PARTS)) return; // the browser shows its own menu
    event.preventDefault();
    event.stopPropagation();
    // Only a key asks without a pointer.
    const isByKey = nativeEvent instanceof PointerEvent && !nativeEvent.pointerType;
    setTextContextMenu({
      x: clientX,
      y: clientY,
      hasSelection: !paged.state.selection.empty,
      takesFocus: isByKey,
      more: isByKey ? offerClicks(paged, clientX, clientY) : [],
    });
  };

  const menu = textContextMenu && (
    <TextContextMenu
      {...textContextMenu}
      readOnly={paged.props.readOnly ?? false}
      onClose={close}
      onCommand={(command) => runTextContextCommand(paged, command)}
    />
  );
  return { menu, handlePagesContextMenu };
}

/** What the mouse opens with a click on the page, for who writes without one. */
function offerClicks({ props }: PagedView, x: number, y: number): MenuEntry[] {
  const find = (selector: string) =>
    document
      .elementsFromPoint(x, y)
      .find((element) => element.closest(selector))
      ?.closest<HTMLElement>(selector);
  const items: MenuEntry[] = [];
  // Found again when it is chosen: the line may have been painted anew.
  if (find("a")) items.push({ label: "Open Link", onClick: () => find("a")?.click() });
  const { readOnly, onHeaderFooterDoubleClick: edit } = props;
  const page = find(".layout-page");
  for (const [label, area] of [
    ["Edit Header", "header"],
    ["Edit Footer", "footer"],
  ] as const) {
    const painted = page?.querySelector<HTMLElement>(`.layout-page-${area}`);
    if (painted && edit && !readOnly) items.push({ label, onClick: () => edit(area, painted) });
  }
  return items.length > 0 ? [{ type: "separator" }, ...items] : [];
}
