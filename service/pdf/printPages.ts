import { pause } from "../../src/model/pause";
import { readStream, type Session } from "../browser/BrowserConnection";
import { withBrowser } from "../browser/withBrowser";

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
export const printPages = (program: string, address: string): Promise<Buffer<ArrayBuffer>> =>
  withBrowser(program, async (connection) => {
    const { browser } = connection;
    const { targetId } = await browser.send("Target.createTarget", { url: address });
    const { sessionId } = await browser.send("Target.attachToTarget", { targetId, flatten: true });
    const page = connection.openSession(sessionId);
    await untilPainted(async (expression) => {
      const { result } = await page.send("Runtime.evaluate", { expression, returnByValue: true });
      return result.value;
    });
    return readPdf(page);
  });

/** `evaluate` runs a script in the page. */
export async function untilPainted(evaluate: (script: string) => Promise<unknown>): Promise<void> {
  const start = Date.now();
  for (;;) {
    const { state, error } = ((await evaluate(READ_PRINT_STATE)) ?? {}) as PrintState;
    if (state === "ready") return;
    if (state === "failed") throw new Error(error || "The pages could not be painted.");
    const patience = state === "painting" ? PAINT_MS : START_MS;
    if (Date.now() - start > patience) throw new Error("The pages were not painted in time.");
    await pause(LOOK_AGAIN_MS);
  }
}

const READ_PRINT_STATE =
  "(({ print: state, printError: error }) => ({ state, error }))(document.documentElement.dataset)";

async function readPdf(page: Session): Promise<Buffer<ArrayBuffer>> {
  const { stream = "" } = await page.send("Page.printToPDF", {
    preferCSSPageSize: true,
    printBackground: true,
    // A novel with pictures is larger than one message may be.
    transferMode: "ReturnAsStream",
  });
  const pdf = await readStream(page, stream);
  if (pdf.subarray(0, 5).toString("latin1") !== "%PDF-")
    throw new Error("The browser made no PDF.");
  return pdf;
}
