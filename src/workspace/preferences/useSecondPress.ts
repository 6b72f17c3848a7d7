import { useEffect, useState } from "react";

const LAPSES_AFTER_MS = 3000;

/** What can't be taken back is done at the second press on the same thing, if that comes soon. */
export function useSecondPress<Thing>(act: (thing: Thing) => void) {
  const [awaited, setAwaited] = useState<{ thing: Thing } | null>(null);
  useEffect(() => {
    if (!awaited) return;
    const timer = setTimeout(() => setAwaited(null), LAPSES_AFTER_MS);
    return () => clearTimeout(timer);
  }, [awaited]);

  const isAwaited = (thing: Thing) => awaited?.thing === thing;
  const press = (thing: Thing) => {
    if (isAwaited(thing)) act(thing);
    setAwaited(isAwaited(thing) ? null : { thing });
  };
  return { isAwaited, press };
}
