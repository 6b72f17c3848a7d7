/*
 * Frames what a plug-in shows at an edge of the editor. Place and limits come from
 * `getPanelConfig`, while the folded state belongs to the caller, who hears of a press on the
 * button through `onToggle`. Folding takes the plug-in's component out of the tree, so state that
 * it keeps in itself is gone when the panel is shown again.
 */
import { cn } from "../../../ui/cn";
import { keepFocus } from "../../../ui/keepFocus";
import { ErrorBoundary } from "../errors/ErrorBoundary";
import type { EditorPlugin, PluginPanelProps } from "./EditorPlugin";
import { getPanelConfig } from "./panelConfig";

/** Pixels that a collapsed panel leaves, for its name. */
const COLLAPSED_SIZE = 32;

interface PluginPanelFrameProps {
  plugin: EditorPlugin;
  isCollapsed: boolean;
  onToggle: () => void;
  /**
   * `panelWidth` is left out because the frame passes it, from the configured default size.
   */
  panelProps: Omit<PluginPanelProps, "panelWidth">;
}

/** The panel of a plug-in, or the strip to which it is folded. */
export function PluginPanel({ plugin, isCollapsed, onToggle, panelProps }: PluginPanelFrameProps) {
  const { id, name, Panel } = plugin;
  const { position, defaultSize, minSize, maxSize, collapsible } = getPanelConfig(plugin);
  const size = isCollapsed ? COLLAPSED_SIZE : defaultSize;
  // The lower limit shrinks with the size. In CSS a minimum wins over a smaller width, so with the
  // default limit a folded panel would stay 200 pixels wide instead of 32.
  const least = isCollapsed ? COLLAPSED_SIZE : minSize;
  const action = `${isCollapsed ? "Show" : "Hide"} ${name}`;
  return (
    <aside
      aria-label={name}
      onMouseDown={keepFocus}
      className={cn("plugin-panel", `plugin-panel-${position}`, isCollapsed && "collapsed")}
      data-plugin-id={id}
      style={
        position === "bottom"
          ? { height: size, minHeight: least, maxHeight: maxSize }
          : { width: size, minWidth: least, maxWidth: maxSize }
      }
    >
      {collapsible && (
        <button
          type="button"
          className="plugin-panel-toggle"
          title={action}
          aria-label={action}
          onClick={onToggle}
        >
          <span className="plugin-panel-toggle-icon">{isCollapsed ? "‹" : "›"}</span>
          <span className="plugin-panel-toggle-label">{name}</span>
        </button>
      )}
      {!isCollapsed && Panel && (
        <div className="plugin-panel-content">
          <ErrorBoundary>
            <Panel {...panelProps} panelWidth={defaultSize} />
          </ErrorBoundary>
        </div>
      )}
    </aside>
  );
}
