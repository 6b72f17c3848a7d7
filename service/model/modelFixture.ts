import { once } from "node:events";
import { writeFile } from "node:fs/promises";
import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { onTestFinished } from "vitest";

/** What the model says, or all that its server answers; "never" lets the request wait. */
export type ModelAnswer = string | { status?: number; body: unknown } | "never";

interface AskedModel {
  messages: { role: string; content: string }[];
  model?: string;
  key?: string;
}

/**
 * A language model of the test's own, which the service in the folder asks. It ends with the test, which
 * may change its answer.
 */
export async function runModel(folder: string, answer: ModelAnswer = "") {
  const model = { answer, asked: [] as AskedModel[], cancelledCount: 0 };
  const server = createServer(async (request, response) => {
    if (request.url !== "/v1/chat/completions") {
      response.writeHead(404).end();
      return;
    }
    model.asked.push({ ...(await readBody(request)), key: request.headers.authorization });
    const { answer } = model;
    response.on("close", () => {
      if (!response.writableFinished) model.cancelledCount++;
    });
    if (answer === "never") return;
    const { status = 200, body } =
      typeof answer === "object"
        ? answer
        : { body: { choices: [{ message: { content: answer } }] } };
    response.writeHead(status, { "Content-Type": "application/json" });
    response.end(typeof body === "string" ? body : JSON.stringify(body));
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const { port } = server.address() as AddressInfo;
  const settings = { address: `http://127.0.0.1:${port}/v1/`, model: "quill", key: "sesame" };
  await writeFile(join(folder, "model.json"), JSON.stringify(settings));
  return model;
}

async function readBody(request: IncomingMessage) {
  const chunks: Buffer[] = await request.toArray();
  return JSON.parse(Buffer.concat(chunks).toString());
}
