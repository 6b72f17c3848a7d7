import "./InlineHeaderFooterEditor.css";
import { type Ref, useCallback, useEffect, useImperativeHandle, useState } from "react";
import type { HeaderFooter } from "../../../model/document";
import { OptionsMenu } from "../../../ui/OptionsMenu";
import { isNewestLayer } from "../../../ui/useDismiss";
import {
  HeaderFooterSession,
  type HeaderFooterSessionProps,
  type InlineHeaderFooterEditorHandle,
} from "./HeaderFooterSession";
import { insertPageField } from "./insertPageField";
import { useOverlayPosition } from "./useOverlayPosition";

interface InlineHeaderFooterEditorProps extends HeaderFooterSessionProps {
  ref?: Ref<InlineHeaderFooterEditorHandle>;
  headerFooter: HeaderFooter;
  position: "header" | "footer";
  /** The painted header or footer that the editor covers. */
  targetElement: HTMLElement;
  /** The positioned element in which the editor stands. */
  parentElement: HTMLElement;
  onRemove?: () => void;
}

/** Edits a header or footer in its place on the page. */
export function InlineHeaderFooterEditor({ ref, ...props }: InlineHeaderFooterEditorProps) {
  const { headerFooter, position, targetElement, parentElement, onRemove } = props;
  const [session] = useState(() => new HeaderFooterSession(props));
  session.props = props;
  useImperativeHandle(ref, () => session, [session]);
  useEffect(() => onEscape(parentElement, session.saveAndClose), [parentElement, session]);
  // The text stays while the editor moves; only another record begins anew.
  const editIn = useCallback(
    (host: HTMLElement | null) => (host ? session.edit(host, headerFooter) : undefined),
    [session, headerFooter],
  );

  const place = useOverlayPosition(targetElement, parentElement);
  if (!place) return null;
  const { scale, ...box } = place;
  const label = position === "header" ? "Header" : "Footer";
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps events from the page below.
    <div
      className="hf-inline-editor"
      style={box}
      onMouseDown={(event) => event.stopPropagation()}
      // Else the undo of a word would also step back through the versions of the whole document.
      onKeyDown={(event) => event.defaultPrevented && event.stopPropagation()}
    >
      <div key={position} ref={editIn} className="hf-editor-pm" style={{ zoom: scale }} />
      <div className={`hf-separator-bar hf-separator-bar--${position}`}>
        {label}
        <OptionsMenu
          label={label}
          onInsertField={(fieldType) => {
            session.execute(insertPageField(fieldType));
            session.focus();
          }}
          onRemove={onRemove}
          onClose={session.saveAndClose}
        />
      </div>
    </div>
  );
}

/** Takes the key before anything else on the page does, unless it is for a menu or a dialog. */
function onEscape(parent: Element, handle: () => void): () => void {
  const handleKey = (event: KeyboardEvent) => {
    if (event.key !== "Escape" || event.isComposing || !isNewestLayer(parent)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    handle();
  };
  window.addEventListener("keydown", handleKey, true);
  return () => window.removeEventListener("keydown", handleKey, true);
}
