import { BrowserProcess } from "./BrowserProcess";

/**
 * What the printed page says in `data-print` of its root element: "painting" as soon as it has
 * started, then "ready", or "failed" with the reason in `data-print-error`.
 */
interface PrintState {
  state?: "painting" | "ready" | "failed";
  error?: string;
}

const START_MS = 60_000;
const PAINT_MS = 300_000;
const LOOK_AGAIN_MS = 100;

/** The PDF of the page at an address, in the sizes that its style gives. Throws when there is none. */
export async function printPages(program: string, address: string): Promise<Buffer<ArrayBuffer>> {
  const browser = await BrowserProcess.start(program);
  try {
    const { targetId } = await browser.send("Target.createTarget", { url: address });
    const { sessionId } = await browser.send("Target.attachToTarget", { targetId, flatten: true });
    const toPage: ToPage = (method, params) => browser.send(method, params, String(sessionId));
    await untilPainted(async (expression) => {
      const { result } = await toPage("Runtime.evaluate", { expression, returnByValue: true });
      return (result as { value?: unknown }).value;
    });
    return await readPdf(toPage);
  } finally {
    await browser.end();
  }
}

type ToPage = (method: string, params: Record<string, unknown>) => Promise<Record<string, unknown>>;

/** `evaluate` runs a script in the page. */
export async function untilPainted(evaluate: (script: string) => Promise<unknown>): Promise<void> {
  const start = Date.now();
  for (;;) {
    const { state, error } = ((await evaluate(READ_PRINT_STATE)) ?? {}) as PrintState;
    if (state === "ready") return;
    if (state === "failed") throw new Error(error || "The pages could not be painted.");
    const patience = state === "painting" ? PAINT_MS : START_MS;
    if (Date.now() - start > patience) throw new Error("The pages were not painted in time.");
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
  }
}

const READ_PRINT_STATE =
  "(({ print: state, printError: error }) => ({ state, error }))(document.documentElement.dataset)";

/** In pieces, since a novel with pictures is larger than one message may be. */
async function readPdf(toPage: ToPage): Promise<Buffer<ArrayBuffer>> {
  const { stream: handle } = await toPage("Page.printToPDF", {
    preferCSSPageSize: true,
    printBackground: true,
    transferMode: "ReturnAsStream",
  });
  const pieces: Buffer[] = [];
  for (;;) {
    const { data, base64Encoded, eof } = await toPage("IO.read", { handle });
    pieces.push(Buffer.from(String(data), base64Encoded ? "base64" : "utf8"));
    if (eof) break;
  }
  const pdf = Buffer.concat(pieces);
  if (pdf.subarray(0, 5).toString("latin1") !== "%PDF-")
    throw new Error("The browser made no PDF.");
  return pdf;
}
