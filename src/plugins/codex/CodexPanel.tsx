import "./CodexPanel.css";
import { memo } from "react";
import type { PluginPanelProps } from "../../editor/widget/plugins/EditorPlugin";
import { Codex } from "./Codex";

const QuietCodex = memo(Codex);

/** Takes only what it needs: letters typed in the manuscript draw nothing here. */
export const CodexPanel = ({ editorView, scrollToPosition }: PluginPanelProps) => (
  <QuietCodex editorView={editorView} scrollToPosition={scrollToPosition} />
);
