/*
 * Draws a toolbar button that counts the analysis overlays in use and opens a panel with their
 * switches. The panel is portalled into the document body, so it takes its place from the button's
 * rectangle and follows it on scroll and resize. A request for analysis results, raised elsewhere,
 * switches on the plug-in that shows them or, if none fits, opens the panel. Whether it is open is
 * held by the button's component; the panel only calls back to close.
 */
import "./AnalysisOverlaysDropdown.css";
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { keepFocus } from "../../../ui/keepFocus";
import { moveFocusByArrow } from "../../../ui/moveFocus";
import { ToolbarButton } from "../../../ui/toolbar/ToolbarButton";
import { useDismiss } from "../../../ui/useDismiss";
import { usePopupFocus } from "../../../ui/usePopupFocus";
import { useAnalysisData } from "../../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../../analysis/analysisPlugins";
import { onShowAnalysisResults } from "../../analysis/resultsRequest";
import { LayersIcon } from "../toolbarIcons";
import { AnalysisControlPanel } from "./AnalysisControlPanel";
import { countActiveOverlays } from "./analysisOverlays";

/**
 * Stands in for the real width when the panel is kept from the window's right edge: the panel
 * itself isn't measured.
 */
const PANEL_WIDTH_PX = 224;
const EDGE_PX = 8;
const GAP_PX = 4;

/** The button in the toolbar, and the panel of switches that it opens. */
export function AnalysisOverlaysDropdown() {
  const activeCount = countActiveOverlays(useAnalysisData().enabledPlugins);
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLDivElement>(null);
  useResultsRequest(() => setOpen(true));
  return (
    <div ref={button}>
      <ToolbarButton
        title={`Analysis overlays${activeCount > 0 ? ` (${activeCount} active)` : ""}`}
        ariaLabel="Toggle analysis overlays panel"
        expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <LayersIcon />
        {activeCount > 0 && !isOpen && <i className="ui-tool__dot" />}
      </ToolbarButton>
      {isOpen &&
        createPortal(<Panel button={button} onClose={() => setOpen(false)} />, document.body)}
    </div>
  );
}

/** Where the results of an analysis are to be seen. The first one that was asked for is shown. */
const PLACES_OF_RESULTS = [
  ["worldbuilding", ANALYSIS_PLUGIN_IDS.CODEX],
  ["characterAnalysis", ANALYSIS_PLUGIN_IDS.CODEX],
  ["pacing", ANALYSIS_PLUGIN_IDS.PACING_HEATMAP],
  ["tensionConflictAnalysis", ANALYSIS_PLUGIN_IDS.TENSION_ARC],
] as const;

function useResultsRequest(openMenu: () => void): void {
  const { setPluginEnabled } = useAnalysisData();
  // `openMenu` is a new function at each render. Kept in a ref, it stays current without making
  // the effect subscribe again.
  const newest = useRef(openMenu);
  newest.current = openMenu;
  useEffect(
    () =>
      onShowAnalysisResults((options) => {
        // The order of the list decides, not that of the options: with both `pacing` and
        // `characterAnalysis` asked for, the Codex is switched on. Without a match the empty array
        // leaves `place` undefined.
        const [, place] = PLACES_OF_RESULTS.find(([option]) => options[option]) ?? [];
        if (place) setPluginEnabled(place, true);
        else newest.current();
      }),
    [setPluginEnabled],
  );
}

interface PanelProps {
  button: RefObject<HTMLElement | null>;
  onClose: () => void;
}

function Panel({ button, onClose }: PanelProps) {
  const panel = useRef<HTMLDivElement>(null);
  // The button counts as inside because its own click closes the panel: dismissed before that
  // click, the panel would be opened again by it.
  useDismiss({ isOpen: true, onClose, inside: [button, panel] });
  // The mouse leaves the focus in the text, a key has it on the button.
  const [takesFocus] = useState(() => button.current?.contains(document.activeElement) ?? false);
  usePopupFocus(panel, takesFocus);
  // A layout effect runs before the browser paints, so the panel isn't seen at a wrong place
  // first.
  useLayoutEffect(() => {
    const place = () => placeBelow(panel.current, button.current);
    place();
    const listeners = new AbortController();
    const { signal } = listeners;
    // Scroll events of elements don't bubble; capturing lets the window hear them too.
    window.addEventListener("scroll", place, { signal, capture: true });
    window.addEventListener("resize", place, { signal });
    return () => listeners.abort();
  }, [button]);
  return (
    <div
      ref={panel}
      role="dialog"
      aria-label="Analysis overlays"
      className="ui-popup overlays-panel"
      onMouseDown={keepFocus}
      onKeyDown={moveFocusByArrow}
    >
      <AnalysisControlPanel />
    </div>
  );
}

function placeBelow(panel: HTMLElement | null, button: HTMLElement | null): void {
  if (!panel || !button) return;
  const { bottom, left } = button.getBoundingClientRect();
  panel.style.top = `${bottom + GAP_PX}px`;
  // In a window 1000 px wide the limit is 1000 - 224 - 8 = 768: a button at 900 gets its panel at
  // 768, one at 300 keeps it at 300.
  panel.style.left = `${Math.min(left, window.innerWidth - PANEL_WIDTH_PX - EDGE_PX)}px`;
}
