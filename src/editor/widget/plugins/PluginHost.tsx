/*
 * Clones the editor it is given with additional props, and sets the plug-ins' panels around it and
 * their overlays on its pages. The editor reports back through two functions: its view goes into
 * React state, its paintings into a store. The plug-ins' states live in a second store, the
 * manager. Overlays and panels subscribe to both stores themselves, so a new painting or state
 * doesn't render the host or the editor element again.
 */
import { Selection, TextSelection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import {
  cloneElement,
  type ReactElement,
  type Ref,
  useCallback,
  useDeferredValue,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from "react";
import { cn } from "../../../ui/cn";
import { findCaretRun } from "../../paged/geometry/findCaretRun";
import type { RenderedDomContext } from "../../paged/geometry/RenderedDomContext";
import type { DocxEditorProps } from "../DocxEditorProps";
import { Painting } from "../OpenDocument";
import { callPlugin } from "./callPlugin";
import type { EditorPlugin } from "./EditorPlugin";
import { injectStyles } from "./injectStyles";
import { mergeEditingPlugins } from "./mergeEditingPlugins";
import PLUGIN_HOST_STYLES from "./PluginHost.css?inline";
import type { PluginLifecycleManager } from "./PluginLifecycleManager";
import { PluginOverlayErrorBoundary } from "./PluginOverlayErrorBoundary";
import { PluginPanel } from "./PluginPanel";
import { getPanelConfig } from "./panelConfig";
import { useCollapsedPanels } from "./useCollapsedPanels";
import { usePluginStates } from "./usePluginStates";

export interface PluginHostHandle {
  getPluginState: (id: string) => unknown;
  /**
   * Replaces the state at once and tells the overlays and panels. A later `onStateChange` that
   * gives a state replaces it in turn.
   */
  setPluginState: (id: string, state: unknown) => void;
  getEditorView: () => EditorView | undefined;
  refreshPluginStates: () => void;
}

interface PluginHostProps {
  ref?: Ref<PluginHostHandle>;
  /** Those that are on. Another list begins them all anew. */
  plugins: readonly EditorPlugin[];
  /** Those that may be switched on later: their editing plug-ins have to be there from the start. */
  backgroundPlugins?: readonly EditorPlugin[];
  className?: string;
  /**
   * Exactly one element, as it is cloned. It has to accept the props of the editor.
   */
  children: ReactElement<DocxEditorProps>;
}

/**
 * One list for all renders: a new empty one each time would change `externalPlugins`, and with it
 * the editor element.
 */
const NO_PLUGINS: readonly EditorPlugin[] = [];

/** Puts panels around an editor and overlays on its pages. */
export function PluginHost(props: PluginHostProps) {
  const { ref, plugins, backgroundPlugins = NO_PLUGINS, className, children } = props;
  const [editorView, setEditorView] = useState<EditorView>();
  // Made once and kept for the life of the host, so subscribers never lose their store.
  const [painting] = useState(() => new Painting());
  const manager = usePluginStates(plugins, editorView);
  const { collapsed, toggle } = useCollapsedPanels(plugins);
  usePluginStyles(plugins);
  // Without a list of dependencies the handle is made after each render, so its functions see the
  // present view.
  useImperativeHandle(ref, () => ({
    getPluginState: manager.getPluginState,
    setPluginState: manager.setPluginState,
    getEditorView: () => editorView,
    refreshPluginStates: () => editorView && manager.updateStates(editorView),
  }));

  // A plug-in may be in both lists, as a background one is when it gets switched on.
  const externalPlugins = useMemo(
    () => mergeEditingPlugins([...backgroundPlugins, ...plugins]),
    [backgroundPlugins, plugins],
  );
  const reports = useReports(children.props, setEditorView, painting);
  const moves = useMoves(editorView, painting);
  // React skips an element that is the same as before. Folding a panel renders the host, but
  // changes nothing in this list, so the editor is left alone.
  const editor = useMemo(() => {
    const pluginOverlays = plugins.some((plugin) => plugin.renderOverlay) && (
      <PluginOverlays
        plugins={plugins}
        manager={manager}
        painting={painting}
        editorView={editorView}
      />
    );
    // The reports come last and win over the owner's functions of the same names, which
    // `useReports` calls itself.
    return cloneElement(children, { externalPlugins, pluginOverlays, ...reports });
  }, [children, externalPlugins, reports, plugins, manager, painting, editorView]);

  // A side without panels gives null, so no empty box takes up room there.
  const drawPanels = (side: string) => {
    const panels = plugins.filter((plugin) => plugin.Panel && sideOf(plugin) === side);
    if (panels.length === 0) return null;
    return (
      <div className={`plugin-panels-${side}`} data-keeps-place>
        <PluginPanels
          plugins={panels}
          manager={manager}
          painting={painting}
          editorView={editorView}
          moves={moves}
          collapsed={collapsed}
          onToggle={toggle}
        />
      </div>
    );
  };
  return (
    <div className={cn("plugin-host", className)}>
      {drawPanels("left")}
      <div className="plugin-host-editor">
        {editor}
        {drawPanels("bottom")}
      </div>
      {drawPanels("right")}
    </div>
  );
}

// Overlays and panels are others after every letter: they follow the pages themselves, and nothing
// else is rendered then.

interface DrawnPlugins {
  plugins: readonly EditorPlugin[];
  manager: PluginLifecycleManager;
  painting: Painting;
  editorView: EditorView | undefined;
}

function useDrawing({ manager, painting }: DrawnPlugins) {
  // React compares snapshots by identity: a store has to give the same object until something
  // changes. The functions are passed without their object, so they must work unbound.
  const context = useSyncExternalStore(painting.subscribe, painting.getSnapshot);
  return { context, ...useSyncExternalStore(manager.subscribe, manager.getSnapshot) };
}

/**
 * Draws nothing until the first painting is there, since overlays need its context.
 */
function PluginOverlays(drawn: DrawnPlugins) {
  const { plugins, editorView } = drawn;
  const { context, states, version } = useDrawing(drawn);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the version says when the states are new.
  return useMemo(
    () => context && drawOverlays(plugins, context, states, editorView),
    [plugins, context, version, editorView],
  );
}

interface PluginPanelsProps extends DrawnPlugins {
  moves: ReturnType<typeof useMoves>;
  /** The ids of those that are. */
  collapsed: readonly string[];
  onToggle: (id: string) => void;
}

function PluginPanels({ moves, collapsed, onToggle, ...drawn }: PluginPanelsProps) {
  const { plugins, editorView } = drawn;
  const drawing = useDrawing(drawn);
  // First comes the letter on its page, then what stands beside it.
  const context = useDeferredValue(drawing.context);
  // After a change React renders with the old values first. The memo below then gives back the
  // same panels, and only a second, less urgent render draws them with the new ones.
  const states = useDeferredValue(drawing.states);
  // The view stays the same object while its document changes, so `doc` is read anew only when
  // something in the list changes, such as the context or the states.
  return useMemo(
    () =>
      plugins.map((plugin) => (
        <PluginPanel
          key={plugin.id}
          plugin={plugin}
          isCollapsed={collapsed.includes(plugin.id)}
          onToggle={() => onToggle(plugin.id)}
          panelProps={{
            ...moves,
            editorView,
            doc: editorView?.state.doc ?? null,
            pluginState: states.get(plugin.id),
            renderedDomContext: context,
          }}
        />
      )),
    [plugins, editorView, context, states, moves, collapsed, onToggle],
  );
}

/** Takes what the editor reports, and passes it on to whom the editor's owner has named. */
function useReports(
  props: DocxEditorProps,
  setEditorView: (view: EditorView) => void,
  painting: Painting,
) {
  const newest = useRef(props);
  // Set in each render, so that the lasting functions below call the callbacks that the owner gave
  // last.
  newest.current = props;
  // Always the same functions: new ones would make the editor report again, and so on without end.
  return useMemo(
    () => ({
      onEditorViewReady: (view: EditorView) => {
        // Takes effect with the next render. While the owner's function runs, the handle may still
        // give the former view; the argument is the new one.
        setEditorView(view);
        newest.current.onEditorViewReady?.(view);
      },
      onRenderedDomContextReady: (context: RenderedDomContext) => {
        painting.show(context);
        newest.current.onRenderedDomContextReady?.(context);
      },
    }),
    [setEditorView, painting],
  );
}

/**
 * Whatever is neither left nor bottom goes to the right, so each panel has a side on which it is
 * drawn.
 */
function sideOf(plugin: EditorPlugin): string {
  const { position } = getPanelConfig(plugin);
  return position === "left" || position === "bottom" ? position : "right";
}

function drawOverlays(
  plugins: readonly EditorPlugin[],
  context: RenderedDomContext,
  states: ReadonlyMap<string, unknown>,
  editorView: EditorView | undefined,
) {
  // Two kinds of errors are possible here. `renderOverlay` itself runs while `PluginOverlays`
  // renders, outside the boundaries, and so goes through `callPlugin`. Components in what it
  // returns are rendered later, inside the boundary. Each plug-in has its own boundary, so a crash
  // hides one overlay and not its neighbours.
  return plugins
    .filter((plugin) => plugin.renderOverlay)
    .map((plugin) => (
      <PluginOverlayErrorBoundary key={`overlay-${plugin.id}`}>
        <div className="plugin-overlay" data-plugin-id={plugin.id}>
          {callPlugin(plugin, () =>
            plugin.renderOverlay?.(context, states.get(plugin.id), editorView),
          )}
        </div>
      </PluginOverlayErrorBoundary>
    ));
}

function usePluginStyles(plugins: readonly EditorPlugin[]): void {
  useEffect(() => injectStyles("plugin-host-base", PLUGIN_HOST_STYLES), []);
  // React runs the cleanup for the old list before the effect for the new one, so a plug-in in
  // both has its styles removed and then put in again.
  useEffect(() => {
    const removers = plugins.flatMap(({ id, styles }) => (styles ? injectStyles(id, styles) : []));
    return () => {
      for (const remove of removers) remove();
    };
  }, [plugins]);
}

/** What panels can do with the caret. */
function useMoves(editorView: EditorView | undefined, painting: Painting) {
  const scrollToPosition = useCallback(
    (pos: number) => {
      if (!editorView) return;
      const { doc, tr } = editorView.state;
      // A position past the end becomes the end, and `near` looks for the closest place that can
      // be selected.
      const selection = Selection.near(doc.resolve(Math.min(pos, doc.content.size)));
      editorView.dispatch(tr.setSelection(selection).scrollIntoView());
      const pages = painting.getSnapshot()?.pagesContainer;
      if (pages) {
        // Goes by the selection and not by `pos`, which may have been moved. Without a painted run
        // nothing more is scrolled.
        const run = findCaretRun(pages, selection.head);
        run?.scrollIntoView({ block: "center", inline: "nearest" });
      }
      editorView.focus();
    },
    [editorView, painting],
  );
  const selectRange = useCallback(
    (from: number, to: number) => {
      if (!editorView) return;
      const { doc, tr } = editorView.state;
      // `resolve` throws outside the document, so both ends are brought inside: with a content
      // size of 6, 99 becomes 6 and -1 becomes 0. `TextSelection.between` then moves them to
      // places in text.
      const resolve = (pos: number) => doc.resolve(Math.min(Math.max(pos, 0), doc.content.size));
      editorView.dispatch(tr.setSelection(TextSelection.between(resolve(from), resolve(to))));
      editorView.focus();
    },
    [editorView],
  );
  return { scrollToPosition, selectRange };
}
