/*
 * Completes the panel settings of a plug-in with defaults.
 */
import type { EditorPlugin, PanelConfig } from "./EditorPlugin";

export const DEFAULT_PANEL_CONFIG: PanelConfig = {
  position: "right",
  defaultSize: 280,
  minSize: 200,
  maxSize: 500,
  resizable: true,
  collapsible: true,
  defaultCollapsed: false,
};

/**
 * A setting given as undefined still replaces its default, since spreading copies the key.
 */
export const getPanelConfig = ({ panelConfig }: EditorPlugin): PanelConfig => ({
  ...DEFAULT_PANEL_CONFIG,
  ...panelConfig,
});
