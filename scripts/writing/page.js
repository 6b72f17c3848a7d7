// Runs in the page before its own code, and lets the author of the writing script look at it.

let blocksBefore = [];

/** What has changed in the edited text since the last call, drawn by `drawText`. */
globalThis.readChanges = () => {
  const { doc } = __quilldesk_parity.getEditorRef().getEditorRef().getState();
  const blocks = doc.children;
  let start = 0;
  let end = blocks.length;
  let endBefore = blocksBefore.length;
  while (start < Math.min(end, endBefore) && blocks[start] === blocksBefore[start]) start++;
  while (Math.min(end, endBefore) > start && blocks[end - 1] === blocksBefore[endBefore - 1]) {
    end--;
    endBefore--;
  }
  const measure = (nodes) => nodes.reduce((size, node) => size + node.nodeSize, 0);
  const from = measure(blocksBefore.slice(0, start));
  const to = from + measure(blocksBefore.slice(start, endBefore));
  blocksBefore = blocks;
  return { from, to, text: blocks.slice(start, end).map(drawText).join("") };
};

/** What the browser has of it: typed letters after a pause, or when another key is pressed. */
function findText() {
  const element = document.querySelector(".ProseMirror");
  element.dispatchEvent(new KeyboardEvent("keydown", { key: "Shift" }));
  return element.pmViewDesc;
}

globalThis.readSelection = () => {
  const text = findText();
  const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection();
  const ends = [
    text.posFromDOM(anchorNode, anchorOffset, 1),
    text.posFromDOM(focusNode, focusOffset, 1),
  ];
  return { start: Math.min(...ends), end: Math.max(...ends) };
};

globalThis.hasChange = (type, { start, end }) => {
  const { doc, schema } = __quilldesk_parity.getEditorRef().getEditorRef().getState();
  return doc.rangeHasMark(start, end, schema.marks[type]);
};

/** What a button of the whole program does, which stands around this editor. */
globalThis.trackChanges = (active) => {
  const editor = __quilldesk_parity.getEditorRef().getEditorRef();
  editor.dispatch(editor.getState().tr.setMeta("suggestionMode$", { active }));
};

globalThis.readCells = () =>
  Array.from(document.querySelectorAll(".ProseMirror .selectedCell"), ({ pmViewDesc }) => ({
    start: pmViewDesc.posAtStart,
    end: pmViewDesc.posAtEnd,
  }));

const EMPTY = ".layout-empty-run";
const PAINTED = `.layout-page-content :is(.layout-run[data-pm-start], ${EMPTY})`;
const findRuns = () => [...document.querySelectorAll(PAINTED)];
const readRange = (run) => {
  const start = Number(run.dataset.pmStart);
  if (!run.matches(EMPTY)) return { start, end: Number(run.dataset.pmEnd) };
  const end = Number(run.closest(".layout-paragraph").dataset.pmEnd) - 1;
  return { start: end, end };
};

const nextFrame = () => new Promise(requestAnimationFrame);
/** Milliseconds after a letter in which what stands behind it gets its new positions. */
const MOVING_MS = 50;

globalThis.readPainted = async () => {
  await nextFrame(); // the pages follow the text in the next frame
  await nextFrame();
  await new Promise((resolve) => setTimeout(resolve, MOVING_MS));
  return findRuns().map((run) => {
    const { left, right, top, bottom } = run.getBoundingClientRect();
    // The toolbar stands over the first lines, and the page number over the last.
    const isInView = left > 0 && right < innerWidth && top > 100 && bottom < innerHeight - 80;
    // A row of a fixed height can hide its last lines.
    const seen = document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
    const isShown = (run.closest(".layout-paragraph") ?? run).contains(seen);
    const { fontWeight, fontStyle } = getComputedStyle(run);
    return {
      ...readRange(run),
      page: Number(run.closest("[data-page-number]").dataset.pageNumber),
      text: run.matches(EMPTY) ? "" : run.matches(".layout-run-text") ? run.textContent : null,
      isBold: Number(fontWeight) > 500,
      isItalic: fontStyle === "italic",
      canBePressed: isInView && isShown && !run.querySelector("a"),
    };
  });
};

/** In the run that begins at `start`: the left edge of the letter at `pos`, or the middle of a picture. */
globalThis.findPoint = (start, pos) => {
  const run = findRuns().find((one) => readRange(one).start === start);
  const range = document.createRange();
  if (run.matches("img")) range.selectNode(run);
  else range.setStart(run.firstChild, pos - start);
  const box = range.getBoundingClientRect();
  const y = box.y + box.height / 2;
  if (pos === start || pos < readRange(run).end) return { x: Math.ceil(box.x + box.width / 2), y };
  // Into the run. The mouse knows whole pixels only, and the nearest can belong to a picture beside it.
  const x = Math.floor(box.x - 0.5);
  return { x: document.elementFromPoint(x, y)?.matches("img") ? x - 1 : x, y };
};

globalThis.showPage = (share) => {
  const pages = document.querySelectorAll(".layout-page");
  pages[Math.floor(pages.length * share)].scrollIntoView();
};

// An author's pauses take no time.
const readClock = Date.now;
let passed = 0;
Date.now = () => readClock() + passed;
globalThis.pause = (ms) => {
  passed += ms;
};

// How long the page is busy with a key press, until it is painted or the next key is pressed.
let slowestPress = 0;
let pressedAt = null;
const endPress = () => {
  if (pressedAt !== null) slowestPress = Math.max(slowestPress, performance.now() - pressedAt);
  pressedAt = null;
};
const { port1: painted, port2: onPaint } = new MessageChannel();
onPaint.onmessage = endPress;
const startPress = () => {
  endPress();
  pressedAt = performance.now();
  requestAnimationFrame(() => painted.postMessage(null));
};
addEventListener("keydown", startPress, { capture: true });
globalThis.readSlowestPress = () => {
  const time = slowestPress;
  slowestPress = 0;
  return time;
};

// A link beside the pressed letter would open another page.
addEventListener("click", (event) => {
  if (event.target.closest('a[target="_blank"]')) event.preventDefault();
});
