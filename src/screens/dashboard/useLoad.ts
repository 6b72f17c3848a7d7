import { createContext, useCallback, useContext, useEffect, useRef, useState } from "react";
import { failureText } from "../failureText";

/** With another number all that was loaded within is loaded anew. */
export const Refreshes = createContext(0);

interface LoadOptions<Value> {
  /** Loads anew when it changes. */
  load: () => Promise<Value>;
  initial: Value;
  /** For a failure that says nothing itself. */
  fallback: string;
}

/** What a panel shows, fetched when it appears; it stays until there is something newer. The panel may change the value and the error. */
export function useLoad<Value>({ load, initial, fallback }: LoadOptions<Value>) {
  const [value, setValue] = useState(initial);
  const [error, setError] = useState<string | null>(null);
  const [isLoading, setIsLoading] = useState(true);
  const latestRun = useRef(0);

  const reload = useCallback(async () => {
    const run = ++latestRun.current;
    const isCurrent = () => run === latestRun.current;
    try {
      const loaded = await load();
      if (!isCurrent()) return;
      setValue(loaded);
      setError(null);
    } catch (failure) {
      if (isCurrent()) setError(failureText(failure, fallback));
    }
    if (isCurrent()) setIsLoading(false);
  }, [load, fallback]);

  const refreshes = useContext(Refreshes);
  // biome-ignore lint/correctness/useExhaustiveDependencies: see there.
  useEffect(() => void reload(), [reload, refreshes]);
  return { value, setValue, error, setError, isLoading, reload };
}
