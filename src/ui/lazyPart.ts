import { type ComponentType, lazy } from "react";

interface LoadedPart<Props> {
  default: ComponentType<Props>;
}

/**
 * A part whose code is fetched when it is first shown. Where it can't be had, nothing stands in its place:
 * React alone would take away all that is around it, such as the author's text.
 */
export const lazyPart = <Props>(load: () => Promise<LoadedPart<Props>>) =>
  lazy(() => load().catch((): LoadedPart<Props> => ({ default: () => null })));
