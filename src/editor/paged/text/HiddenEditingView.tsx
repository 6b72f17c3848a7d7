import "./HiddenEditingView.css";
import {
  memo,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { EditingSession, type EditingSessionProps } from "./EditingSession";
import type { HiddenEditingViewHandle } from "./HiddenEditingViewHandle";

export interface HiddenEditingViewProps extends EditingSessionProps {
  ref?: Ref<HiddenEditingViewHandle>;
  /** Pixels; nothing above 0 leaves the width open. */
  widthPx?: number;
}

/** The text as it is really edited. The author sees only the pages that are painted from it. */
export const HiddenEditingView = memo(function HiddenEditingView({
  ref,
  widthPx = 612,
  ...props
}: HiddenEditingViewProps) {
  const host = useRef<HTMLDivElement>(null);
  const [session] = useState(() => new EditingSession(props));
  session.props = props;
  useImperativeHandle(ref, () => session, [session]);

  useLayoutEffect(() => {
    if (host.current) session.createView(host.current);
    return () => session.destroyView();
  }, [session]);

  useEffect(() => session.syncDocument());

  return (
    <div
      ref={host}
      className="paged-editor__hidden-pm"
      style={{ width: widthPx > 0 ? widthPx : undefined }}
    />
  );
});
