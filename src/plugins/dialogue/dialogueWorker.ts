/*
 * Runs `findDialogue` away from the main thread: takes a flattened text by message, and posts the
 * spans back with the id of the request, so that the answer can be matched to its question.
 */
import type { PositionMap } from "../overlays/text/flattenText";
import { type DialogueSpan, findDialogue } from "./findDialogue";

interface DialogueRequest {
  type: "scan";
  payload: { id: string; combined: string; posMap: PositionMap };
}

export interface DialogueResult {
  type: "scan-result";
  id: string;
  spans: DialogueSpan[];
}

addEventListener("message", ({ data }: MessageEvent<DialogueRequest>) => {
  if (data.type !== "scan") return;
  const { id, combined, posMap } = data.payload;
  const spans = findDialogue(combined, posMap);
  postMessage({ type: "scan-result", id, spans } satisfies DialogueResult);
});
