// Runs in the page before its own code and notes when what the author waits for has happened.
const timeOf = (mark) => performance.getEntriesByName(mark).at(-1)?.startTime;
const bench = {
  keys: [],
  reports: [],
  longest: 0,
  haltedUntil: 0,
  get givenAt() {
    return timeOf("book given");
  },
  get saveBegunAt() {
    return timeOf("save begun");
  },
  get savedAt() {
    return timeOf("book saved");
  },
};
globalThis.bench = bench;

/** What a paint shows is there when the next task runs. */
function afterPaint(callback) {
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = callback;
  port2.postMessage(null);
}

let keyPressedAt = null;
addEventListener("keydown", () => (keyPressedAt = performance.now()), { capture: true });

/** Around the pages something else may change first. */
const isOnPage = ({ target }) => (target.parentElement ?? target).closest?.(".layout-page");

new MutationObserver((changes) => {
  const pages = document.getElementsByClassName("layout-page").length;
  if (pages === 0) return;
  const isTyped = changes.some(isOnPage);
  afterPaint(() => {
    const now = performance.now();
    bench.firstPageAt ??= now;
    if (pages !== bench.pages) bench.lastPageAt = now;
    bench.pages = pages;
    if (!isTyped || keyPressedAt === null) return;
    bench.keys.push(now - keyPressedAt);
    keyPressedAt = null;
  });
}).observe(document, { subtree: true, childList: true, characterData: true });

/** The paged editor reports a change to its host when the author has paused for so long. */
const REPORT_DELAY_MS = 150;
const startTimer = globalThis.setTimeout;
globalThis.setTimeout = (callback, delay, ...rest) => {
  if (delay !== REPORT_DELAY_MS) return startTimer(callback, delay, ...rest);
  return startTimer(() => {
    const start = performance.now();
    callback(...rest);
    bench.reports.push(performance.now() - start);
  }, delay);
};

new PerformanceObserver((list) => {
  for (const { startTime, duration } of list.getEntries()) {
    bench.longest = Math.max(bench.longest, duration);
    bench.haltedUntil = startTime + duration;
  }
}).observe({ type: "longtask" });
