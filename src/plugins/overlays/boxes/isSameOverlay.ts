import type { RenderedDomContext } from "../../../editor/paged/geometry/RenderedDomContext";

export interface OverlayProps {
  context: Pick<RenderedDomContext, "pagesContainer">;
}

/** For `memo`: after each painting there is another context, with the same pages. */
export function isSameOverlay<Props extends OverlayProps>(before: Props, after: Props): boolean {
  const names = Object.keys({ ...before, ...after }) as (keyof Props)[];
  return (
    before.context.pagesContainer === after.context.pagesContainer &&
    names.every((name) => name === "context" || before[name] === after[name])
  );
}
