import { join } from "node:path";
import { serve } from "@hono/node-server";
import { createService } from "./createService";
import { offerModelSettings } from "./model/modelSettings";
import type { PrintAddress } from "./pdf/printBook";
import { Store } from "./store/Store";

interface ServiceOptions {
  /** Where all books and accounts are kept. */
  folder: string;
  /** 0 for any free one. */
  port: number;
  /** The pages that may ask, as "http://localhost:4173". */
  origins: readonly string[];
  /** Makes the PDFs where no browser is installed. */
  printWithoutBrowser?: PrintAddress;
}

export interface RunningService {
  /** Without a slash at the end. */
  url: string;
  /** Answers what is under way, then ends. */
  stop(): Promise<void>;
}

/** The manuscript service on the author's own machine. Nobody else can reach it. */
export async function startService({
  folder,
  port,
  origins,
  printWithoutBrowser,
}: ServiceOptions): Promise<RunningService> {
  const store = await Store.open(folder);
  const modelSettings = join(folder, "model.json");
  await offerModelSettings(modelSettings);
  const service = createService(store, modelSettings, origins, printWithoutBrowser);
  return new Promise((resolve, reject) => {
    const server = serve({ fetch: service.fetch, port, hostname: "127.0.0.1" }, (address) =>
      resolve({
        url: `http://127.0.0.1:${address.port}`,
        stop: () => new Promise((stopped) => server.close(() => stopped())),
      }),
    );
    server.once("error", reject);
  });
}
