/** How a key moved the caret up or down, or why it was left to the toolkit. */
export interface NavOutcome {
  reason?:
    | "modifier-arrow"
    | "no-pages-container"
    | "no-lines"
    | "no-sticky-x"
    | "target-index-out-of-range"
    | "no-target-position";
  from?: number;
  to?: number;
  /** These four count the painted lines. */
  currentIndex?: number;
  targetIndex?: number;
  /** The one reached: lines that do not move the caret are passed over. */
  resolvedTargetIndex?: number;
  cachedIndex?: number;
  allLineCount?: number;
  /** With the pages that were painted on the way. */
  effectiveLineCount?: number;
}

/** The place of a move among the painted lines. Without a `target` all were tried in vain. */
export function countLines(
  lines: readonly Element[],
  line: Element,
  step: 1 | -1,
  target: Element | undefined,
) {
  const currentIndex = lines.indexOf(line);
  const lastIndex = step > 0 ? lines.length - 1 : 0;
  return {
    currentIndex,
    targetIndex: currentIndex + step,
    resolvedTargetIndex: target ? lines.indexOf(target) : lastIndex,
    effectiveLineCount: lines.length,
  };
}

/** For whoever looks into the running page from outside. */
export function recordNavDebug(key: string, outcome: NavOutcome): void {
  const phase = outcome.reason ? "bail" : "success";
  const record = { key, phase, ...outcome, timestamp: Date.now() };
  Reflect.set(globalThis, "__QUILLDESK_NAV_DEBUG", record);
}
