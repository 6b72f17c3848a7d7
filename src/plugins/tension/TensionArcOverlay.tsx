/*
 * Shows tension as coloured bars that keep their place beside the painted pages. The hook looks up
 * the markers in the painted text, measures their boxes and keeps the result in state, from which
 * the component renders one bar per measured marker. Measuring and setting the state are separate
 * steps: the drawing function only reads the layout and returns a second function that stores what
 * it found.
 */
import "./TensionArcOverlay.css";
import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { type CSSProperties, memo, useLayoutEffect, useMemo, useState } from "react";
import { isSameOverlay, type OverlayProps } from "../overlays/boxes/isSameOverlay";
import { listBoxes } from "../overlays/boxes/listBoxes";
import { type Draw, drawOnPages } from "../overlays/boxes/PaintedPages";
import { RangeIndex } from "../overlays/boxes/RangeIndex";
import { findTextChange } from "../overlays/text/textChange";
import type { TensionMarker } from "./computeTensionMarkers";
import { areSameBars, measureTensionBars, type TensionBar } from "./measureTensionBars";
import { getTensionColor, getTensionLabel } from "./tensionLevel";

const BAR_WIDTH = 4;
/** From the bar to the pages. */
const PAGE_GAP = 6;
/** Where the window leaves no room beside the pages. */
const MIN_X = 2;
/** A lower bar has no room for a label, */
const MIN_LABELLED_HEIGHT = 40;
/** and neither has one that is nearer to the left edge, where the ruler is. */
const LABEL_ROOM = 106;

interface TensionArcOverlayProps extends OverlayProps {
  markers: readonly TensionMarker[];
  /** The document in which the markers were placed: with `view`, they follow what is written. */
  itemsDoc?: Node | null;
  view?: EditorView;
}

/** Draws a bar in the margin beside each marked paragraph. */
export const TensionArcOverlay = memo(function TensionArcOverlay(props: TensionArcOverlayProps) {
  const { x, hasRoom, bars } = useTensionBars(props);
  return (
    <div className="tension-arc" style={{ left: x, width: BAR_WIDTH }}>
      {bars.map((bar) => (
        <Bar key={bar.marker.paragraphIndex} {...bar} hasRoom={hasRoom} />
      ))}
    </div>
  );
}, isSameOverlay);

function Bar({ marker, top, height, hasRoom }: TensionBar & { hasRoom: boolean }) {
  const { tension, title, paragraphIndex } = marker;
  const color = getTensionColor(tension);
  // Runs from 0.5 at tension 0 to 0.9 at 100, and hovering adds 0.2 up to 1 at most: tension 50
  // gives 0.7 and 0.9, tension 100 gives 0.9 and 1.
  const alpha = 0.5 + (tension / 100) * 0.4;
  // CSSProperties alone has no custom properties, so the type is widened by names that begin with
  // two hyphens.
  const colors: CSSProperties & Record<`--${string}`, string> = {
    "--tension": `rgb(${color})`,
    "--bar": `rgba(${color}, ${alpha})`,
    "--hovered-bar": `rgba(${color}, ${Math.min(alpha + 0.2, 1)})`,
  };
  return (
    <div
      className="tension-arc__bar"
      style={{ ...colors, top, height }}
      title={`${Math.round(tension)} · ${getTensionLabel(tension)}`}
    >
      {hasRoom && height >= MIN_LABELLED_HEIGHT && (
        <div className="tension-arc__label">
          <strong>{Math.round(tension)}</strong>
          <em>{getTensionLabel(tension)}</em>
          <span>Para {paragraphIndex + 1}</span>
          {title && <span>{title}</span>}
        </div>
      )}
    </div>
  );
}

function useTensionBars({ context, markers, itemsDoc, view }: TensionArcOverlayProps) {
  const { pagesContainer } = context;
  const [shown, setShown] = useState({ x: MIN_X, hasRoom: false, bars: [] as TensionBar[] });
  // Built anew only for other markers, so repeated drawing can use the same index.
  const index = useMemo(() => new RangeIndex(markers), [markers]);
  useLayoutEffect(() => {
    const draw: Draw = (text) => {
      // The markers hold positions of `itemsDoc`, while the author may have typed since. The
      // difference between the two documents lets the index find them in the newer text; without a
      // document or a view, the positions are taken as they are.
      const change = itemsDoc && view ? findTextChange(itemsDoc, view.state.doc) : null;
      const bars = measureTensionBars(listBoxes(text, index.find(text, change)));
      const column = pagesContainer.getBoundingClientRect();
      // With the pages at 200 the bar starts at 200 - 4 - 6 = 190. With the pages at 8 the result
      // would be -2, so the bar stays at 2 instead.
      const x = Math.max(text.measure(column).x - BAR_WIDTH - PAGE_GAP, MIN_X);
      const editor = pagesContainer.closest(".paged-editor")?.getBoundingClientRect();
      // Both sides are in window coordinates, so subtracting the editor's left edge gives the
      // distance within it. A bar 190 from that edge gets labels, one at 90 doesn't. If no editor
      // element is found, the window's edge counts.
      const hasRoom = column.left + x - (editor?.left ?? 0) >= LABEL_ROOM;
      // Giving back the same object when nothing has moved spares React another render, which
      // matters because drawing can happen often.
      return () =>
        setShown((before) =>
          before.x === x && before.hasRoom === hasRoom && areSameBars(before.bars, bars)
            ? before
            : { x, hasRoom, bars },
        );
    };
    // Leaves the state alone, so the bars set last stay on the screen.
    const keepBars = () => () => {};
    // The result is the effect's cleanup: React calls it before drawing is set up for other
    // markers, another document or other pages, and when the overlay goes away.
    return drawOnPages(pagesContainer, draw, keepBars);
  }, [pagesContainer, index, itemsDoc, view]);
  return shown;
}
