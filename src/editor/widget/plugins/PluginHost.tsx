import { Selection, TextSelection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import {
  cloneElement,
  createContext,
  type ReactElement,
  type ReactNode,
  type Ref,
  useCallback,
  useContext,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from "react";
import { cn } from "../../../ui/cn";
import { findCaretRun } from "../../paged/geometry/findCaretRun";
import type { RenderedDomContext } from "../../paged/geometry/RenderedDomContext";
import type { DocxEditorProps } from "../DocxEditorProps";
import { callPlugin } from "./callPlugin";
import type { EditorPlugin } from "./EditorPlugin";
import { injectStyles } from "./injectStyles";
import { mergeEditingPlugins } from "./mergeEditingPlugins";
import PLUGIN_HOST_STYLES from "./PluginHost.css?inline";
import { PluginOverlayErrorBoundary } from "./PluginOverlayErrorBoundary";
import { PluginPanel } from "./PluginPanel";
import { getPanelConfig } from "./panelConfig";
import { useCollapsedPanels } from "./useCollapsedPanels";
import { usePluginStates } from "./usePluginStates";

export interface PluginHostHandle {
  getPluginState: (id: string) => unknown;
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
  children: ReactElement<DocxEditorProps>;
}

const NO_PLUGINS: readonly EditorPlugin[] = [];

/** The overlays are others after every letter: like this, they alone are rendered then. */
const DrawnOverlays = createContext<ReactNode>(null);
const PluginOverlays = () => useContext(DrawnOverlays);
const PLUGIN_OVERLAYS = <PluginOverlays />;

/** Puts panels around an editor and overlays on its pages. */
export function PluginHost(props: PluginHostProps) {
  const { ref, plugins, backgroundPlugins = NO_PLUGINS, className, children } = props;
  const [editorView, setEditorView] = useState<EditorView>();
  const [context, setContext] = useState<RenderedDomContext | null>(null);
  const { manager, snapshot } = usePluginStates(plugins, editorView);
  const { collapsed, toggle } = useCollapsedPanels(plugins);
  usePluginStyles(plugins);
  useImperativeHandle(ref, () => ({
    getPluginState: manager.getPluginState,
    setPluginState: manager.setPluginState,
    getEditorView: () => editorView,
    refreshPluginStates: () => editorView && manager.updateStates(editorView),
  }));

  const { states, version } = snapshot;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the version says when the states are new.
  const overlays = useMemo(
    () => context && drawOverlays(plugins, context, states, editorView),
    [plugins, context, version, editorView],
  );
  const externalPlugins = useMemo(
    () => mergeEditingPlugins([...backgroundPlugins, ...plugins]),
    [backgroundPlugins, plugins],
  );
  const reports = useReports(children.props, setEditorView, setContext);
  const pluginOverlays = overlays && PLUGIN_OVERLAYS;
  const editor = useMemo(
    () => cloneElement(children, { externalPlugins, pluginOverlays, ...reports }),
    [children, externalPlugins, pluginOverlays, reports],
  );

  const pages = context?.pagesContainer;
  const moves = useMoves(editorView, pages);
  const drawPanels = (side: string) => {
    const panels = plugins.filter((plugin) => plugin.Panel && sideOf(plugin) === side);
    if (panels.length === 0) return null;
    return (
      <div className={`plugin-panels-${side}`}>
        {panels.map((plugin) => (
          <PluginPanel
            key={plugin.id}
            plugin={plugin}
            isCollapsed={collapsed.includes(plugin.id)}
            onToggle={() => toggle(plugin.id)}
            panelProps={{
              ...moves,
              editorView,
              doc: editorView?.state.doc ?? null,
              pluginState: states.get(plugin.id),
              renderedDomContext: context,
            }}
          />
        ))}
      </div>
    );
  };
  return (
    <div className={cn("plugin-host", className)}>
      {drawPanels("left")}
      <div className="plugin-host-editor">
        <DrawnOverlays value={overlays}>{editor}</DrawnOverlays>
        {drawPanels("bottom")}
      </div>
      {drawPanels("right")}
    </div>
  );
}

/** Takes what the editor reports, and passes it on to whom the editor's owner has named. */
function useReports(
  props: DocxEditorProps,
  setEditorView: (view: EditorView) => void,
  setContext: (context: RenderedDomContext) => void,
) {
  const newest = useRef(props);
  newest.current = props;
  // Always the same functions: new ones would make the editor report again, and so on without end.
  return useMemo(
    () => ({
      onEditorViewReady: (view: EditorView) => {
        setEditorView(view);
        newest.current.onEditorViewReady?.(view);
      },
      onRenderedDomContextReady: (context: RenderedDomContext) => {
        setContext(context);
        newest.current.onRenderedDomContextReady?.(context);
      },
    }),
    [setEditorView, setContext],
  );
}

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
  const overlays = plugins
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
  return overlays.length > 0 ? overlays : null;
}

function usePluginStyles(plugins: readonly EditorPlugin[]): void {
  useEffect(() => injectStyles("plugin-host-base", PLUGIN_HOST_STYLES), []);
  useEffect(() => {
    const removers = plugins.flatMap(({ id, styles }) => (styles ? injectStyles(id, styles) : []));
    return () => {
      for (const remove of removers) remove();
    };
  }, [plugins]);
}

/** What panels can do with the caret. */
function useMoves(editorView: EditorView | undefined, pages: HTMLElement | undefined) {
  const newestPages = useRef(pages);
  newestPages.current = pages;
  const scrollToPosition = useCallback(
    (pos: number) => {
      if (!editorView) return;
      const { doc, tr } = editorView.state;
      const selection = Selection.near(doc.resolve(Math.min(pos, doc.content.size)));
      editorView.dispatch(tr.setSelection(selection).scrollIntoView());
      if (newestPages.current) {
        const run = findCaretRun(newestPages.current, selection.head);
        run?.scrollIntoView({ block: "center", inline: "nearest" });
      }
      editorView.focus();
    },
    [editorView],
  );
  const selectRange = useCallback(
    (from: number, to: number) => {
      if (!editorView) return;
      const { doc, tr } = editorView.state;
      const resolve = (pos: number) => doc.resolve(Math.min(Math.max(pos, 0), doc.content.size));
      editorView.dispatch(tr.setSelection(TextSelection.between(resolve(from), resolve(to))));
      editorView.focus();
    },
    [editorView],
  );
  return { scrollToPosition, selectRange };
}
