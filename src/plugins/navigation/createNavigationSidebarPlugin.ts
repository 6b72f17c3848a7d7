import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { followState } from "../overlays/followState";
import { NavigationSidebarPanel } from "./NavigationSidebarPanel";
import {
  createNavigationPMPlugin,
  type NavigationState,
  navigationPluginKey,
} from "./navigationState";

/** Shows the pages and the chapters at the side, and leads to them. */
export const createNavigationSidebarPlugin = (): EditorPlugin<NavigationState | undefined> => ({
  id: "navigation-sidebar",
  name: "Navigation",
  editingPlugins: [createNavigationPMPlugin()],
  ...followState(navigationPluginKey, (state) => [state.headings]),
  Panel: NavigationSidebarPanel,
  panelConfig: {
    position: "left",
    defaultSize: 220,
    minSize: 180,
    maxSize: 350,
    resizable: true,
    collapsible: true,
    defaultCollapsed: true,
  },
});
