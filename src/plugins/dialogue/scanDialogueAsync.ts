/*
 * Sends a flattened text to the dialogue worker and resolves to the spans in its answer. One
 * `WorkerRequests` serves all calls, and "scan-result" must stay the type that the worker posts.
 */
import { WorkerRequests } from "../overlays/rescan/WorkerRequests";
import type { FlattenedText } from "../overlays/text/flattenText";
import type { DialogueResult } from "./dialogueWorker";
import type { DialogueSpan } from "./findDialogue";

const scanner = new WorkerRequests<DialogueResult>(
  () => new Worker(new URL("./dialogueWorker.ts", import.meta.url), { type: "module" }),
  "scan-result",
);

/** Does what `findDialogue` does, in a worker. */
export const scanDialogueAsync = async (text: FlattenedText): Promise<DialogueSpan[]> =>
  (await scanner.ask("scan", text)).spans;
