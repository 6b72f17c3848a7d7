import { useEffect, useState } from "react";

/** Whole seconds since then, as they pass; undefined while there is no start. */
export function useElapsedSeconds(startedAt: number | undefined): number | undefined {
  const [now, setNow] = useState(0);
  useEffect(() => {
    if (startedAt === undefined) return;
    setNow(Date.now());
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [startedAt]);
  return startedAt === undefined ? undefined : Math.max(0, Math.round((now - startedAt) / 1000));
}
