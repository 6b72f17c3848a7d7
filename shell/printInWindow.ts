import { BrowserWindow } from "electron";
import { untilPainted } from "../service/pdf/printPages";

/** The PDF of a page, made by Electron in a window that nobody sees. */
export async function printInWindow(address: string): Promise<Buffer<ArrayBuffer>> {
  const window = new BrowserWindow({
    show: false,
    // A hidden page would wait for its turn to paint.
    webPreferences: { sandbox: true, backgroundThrottling: false },
  });
  try {
    await window.loadURL(address);
    await untilPainted((script) => window.webContents.executeJavaScript(script));
    const options = { preferCSSPageSize: true, printBackground: true };
    return Buffer.from(await window.webContents.printToPDF(options));
  } finally {
    window.destroy();
  }
}
