import { useEffect, useRef, useState } from "react";

const OPENING_MS = 280;

/** The note that is shown as selected, and how far it is open. It stays on show while it closes. */
export interface ShownNote {
  id: string | null;
  progress: number;
}

export function useOpenProgress(selectedId: string | null): ShownNote {
  const [shown, setShown] = useState<ShownNote>({ id: null, progress: 0 });
  const latest = useRef(0);
  useEffect(() => {
    const from = latest.current;
    const target = selectedId === null ? 0 : 1;
    const start = performance.now();
    let frame = 0;
    const advance = (now: number) => {
      // A note can be closed again before its first frame: then there is nothing left to move.
      const passed = Math.max(0, now - start); // a frame's time can lie before the start
      const share = from === target ? 1 : Math.min(1, passed / OPENING_MS);
      const progress = from + (target - from) * (1 - (1 - share) ** 3);
      latest.current = progress;
      setShown(({ id }) => ({ id: selectedId ?? (share < 1 ? id : null), progress }));
      if (share < 1) frame = requestAnimationFrame(advance);
    };
    advance(start);
    return () => cancelAnimationFrame(frame);
  }, [selectedId]);
  return shown;
}
