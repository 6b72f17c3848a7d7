import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { browserProfile } from "../../scripts/runtime.mjs";
import { launchBrowser } from "./launchBrowser";
import { findPage } from "./openFramedPage";
import type { Message } from "./windowMessages";

const ADDRESS = "data:text/html,<title>Quillet</title>";
const RUNTIME_FOLDER = dirname(fileURLToPath(import.meta.url));

/** Asks beside the window, in a browser of its own. It closes with the answer, or when `signal` says so. */
export async function askInOwnWindow(question: Message, signal?: AbortSignal): Promise<number> {
  const { connection } = launchBrowser({
    address: ADDRESS,
    profileFolder: `${browserProfile}-question`,
    width: 460,
    height: 230,
  });
  const { browser } = connection;
  const close = () => browser.send("Browser.close");
  signal?.addEventListener("abort", close);
  const script = readFileSync(join(RUNTIME_FOLDER, "question.cjs"), "utf8");
  const ask = `((exports) => { ${script}\n return exports.ask(${JSON.stringify(question)}); })({})`;
  try {
    const targetId = await findPage(browser);
    const { sessionId } = await browser.send("Target.attachToTarget", { targetId, flatten: true });
    const session = connection.openSession(sessionId);
    // The browser may still be about to open the page: then the question would go with the one before.
    await session.send("Page.navigate", { url: ADDRESS });
    const { result } = await session.send("Runtime.evaluate", {
      expression: ask,
      awaitPromise: true,
    });
    return result.value;
  } catch {
    return question.cancelId; // the author has closed the window
  } finally {
    close();
  }
}
