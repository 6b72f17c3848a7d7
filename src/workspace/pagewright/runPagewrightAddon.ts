import { ensureValidPagewrightBridgeResponse } from "./ensureValidPagewrightBridgeResponse";
import type { PagewrightLayoutRequest, PagewrightLayoutResponse } from "./pagewrightRecords";

/** Fails without the desktop application, without the engine, and on an answer that is not sound. */
export async function runPagewrightAddon(
  request: PagewrightLayoutRequest,
): Promise<PagewrightLayoutResponse> {
  const bridge = window.DesktopBridge;
  if (!bridge?.runPagewrightAddon) {
    throw new Error("The Pagewright native addon is only available in the desktop application");
  }
  return ensureValidPagewrightBridgeResponse(await bridge.runPagewrightAddon(request));
}

/** Whether the shell says that the engine is not installed. */
export const isPagewrightAddonMissing = (): Promise<boolean> =>
  runPagewrightAddon({ firstPage: 0, pageCount: 1 }).then(
    () => false,
    (error) => String(error).includes("native addon not found"),
  );
