/*
 * Joins two views of one document: an off-screen one that holds the editing state and takes the
 * keys, and the painted pages that are seen and clicked. One `PagedView` and one `LayoutDriver`
 * live as long as the component, and handlers and overlays share them. Transactions of the
 * off-screen view go to the driver; a new layout in `paged.pipeline` comes back through the
 * subscription and renders the component again, which sizes the viewport. Events on the pages and
 * the root are passed to functions that work on the shared view.
 */
import "./PagedEditor.css";
import {
  memo,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from "react";
import { getMargins, getPageSize } from "../../layout/paginate/pageGeometry";
import { moveMenuToPages } from "./input/menuKey";
import {
  handleMarkMouseDown,
  handlePagesClick,
  handlePagesDrop,
  handlePagesMouseDown,
} from "./input/pagesMouse";
import {
  handleContainerBlur,
  handleKeyDown,
  SIDEBAR_CLASS_NAME,
  takeFocus,
} from "./input/rootEvents";
import { useVisualLineNavigation } from "./input/useVisualLineNavigation";
import { PageLayers } from "./overlays/PageLayers";
import { useTextContextMenu } from "./overlays/useTextContextMenu";
import { getViewportStyle } from "./pipeline/getViewportStyle";
import { keepPlace } from "./pipeline/keepPlace";
import { LayoutDriver } from "./pipeline/LayoutDriver";
import type { PagedEditorHandle } from "./pipeline/PagedEditorHandle";
import type { PagedEditorProps } from "./pipeline/PagedEditorProps";
import { PagedView } from "./pipeline/PagedView";
import { handleSelectionChange } from "./pipeline/updateSelectionOverlay";
import { HiddenEditingView } from "./text/HiddenEditingView";

/** A document as painted pages on which it can be written. */
export const PagedEditor = memo(function PagedEditor({
  ref,
  ...props
}: PagedEditorProps & { ref?: Ref<PagedEditorHandle> }) {
  // Made once by the initialiser and never replaced, since the setter is dropped. A new view at
  // each render would lose the attached elements and the layout.
  const [paged] = useState(() => new PagedView());
  const [driver] = useState(() => new LayoutDriver(paged));
  // Set while rendering, before the children render and the effects run, so none of them meets the
  // props of the render before.
  paged.props = props; // every part reads the newest
  useImperativeHandle(ref, () => driver.handle, [driver]);
  // Effects run in the order they are written, so at mounting the driver starts before it follows
  // the props. By then the refs of the off-screen view and the pages are attached. What `start`
  // returns serves as the cleanup.
  useEffect(() => driver.start(), [driver]);
  // Without a dependency list this runs after every render, also after one that only a new layout
  // caused.
  useEffect(() => driver.followProps());
  // React compares snapshots by identity: a new layout has to be a new object, and an unchanged
  // one the same object, or the component would miss it or render without end.
  const layout = useSyncExternalStore(paged.subscribe, () => paged.pipeline.layout);

  const { handlePMKeyDown } = useVisualLineNavigation(driver);
  const { menu, handlePagesContextMenu } = useTextContextMenu(paged);
  const root = useRef<HTMLDivElement>(null);
  // The observer also reports once when it begins to watch, not just at later changes of size.
  useEffect(() => observeSize(root.current, driver.refreshSelection), [driver]);
  // Hands the caller the root, the element that scrolls. React fills such handles after attaching
  // its own refs, so `root.current` is set by then.
  useImperativeHandle(props.scrollContainerRef, () => root.current!, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: for each new zoom.
  useLayoutEffect(() => keepPlace(paged), [paged, props.zoom]);

  const { sectionProperties, readOnly = false, hfEditMode, pluginOverlays } = props;
  // The off-screen view gets the page's width less both side margins: 800 with margins of 100 and
  // 50 leaves 650. The layout of the pages isn't read for this.
  const { left, right } = getMargins(sectionProperties);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: what is written in it is announced by the off-screen view.
    <div
      ref={root}
      className={classNames("hv-root paged-editor", props.className)}
      style={props.style}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the pages take the keyboard, and hand it on.
      tabIndex={0}
      onFocus={(event) => takeFocus(paged, event)}
      onBlur={(event) => handleContainerBlur(paged, event)}
      onKeyDown={(event) => handleKeyDown(paged, event)}
      onMouseDown={(event) => takeFocus(paged, event)}
      onContextMenu={moveMenuToPages}
    >
      <HiddenEditingView
        ref={paged.attachEditing}
        document={props.document}
        styles={props.styles}
        widthPx={getPageSize(sectionProperties).w - left - right}
        readOnly={readOnly}
        externalPlugins={props.externalPlugins}
        extensionManager={props.extensionManager}
        onTransaction={driver.handleTransaction}
        onSelectionChange={(state) => handleSelectionChange(paged, state)}
        onKeyDown={handlePMKeyDown}
      />
      <div className="paged-editor__viewport" style={getViewportStyle(props, layout)}>
        <div
          ref={paged.attachPages}
          className={classNames(
            "paged-editor__pages",
            readOnly && "paged-editor--readonly",
            hfEditMode && `paged-editor--hf-editing paged-editor--editing-${hfEditMode}`,
          )}
          aria-hidden="true"
          onMouseDown={(event) => handlePagesMouseDown(paged, event)}
          onClick={(event) => handlePagesClick(paged, event)}
          onContextMenu={handlePagesContextMenu}
          onDragOver={(event) => event.preventDefault()}
          onDrop={(event) => handlePagesDrop(paged, event)}
        />
        <PageLayers paged={paged} />
        {pluginOverlays && (
          <div
            className="paged-editor__plugin-overlays"
            aria-hidden="true"
            onMouseDown={(event) => handleMarkMouseDown(paged, event)}
            onClick={(event) => handlePagesClick(paged, event)}
          >
            {pluginOverlays}
          </div>
        )}
      </div>
      <div className={SIDEBAR_CLASS_NAME}>{props.sidebarOverlay}</div>
      {props.leftOverlay && <div className="paged-editor__left-overlay">{props.leftOverlay}</div>}
      {menu}
    </div>
  );
});

/**
 * Leaves out whatever is falsy, so a condition can stand in place of a name: "a", false and "b"
 * give "a b".
 */
const classNames = (...names: (string | false | null | undefined)[]) =>
  names.filter(Boolean).join(" ");

function observeSize(element: Element | null, onResize: () => void): () => void {
  const observer = new ResizeObserver(onResize);
  // With no element the observer watches nothing, and the cleanup still works.
  if (element) observer.observe(element);
  return () => observer.disconnect();
}
