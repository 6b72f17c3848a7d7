import { pauseIfDue } from "../src/model/pauseIfDue";
import { analyzeText, type TextAnalysis, type Work } from "./analysis/analyzeText";
import { measureText } from "./books/measureText";
import { textToDocx } from "./books/textToDocx";
import { describeStory } from "./model/whatIf/describeStory";
import { Refusal } from "./Refusal";

// Runs in the process that `TextProcess` starts, and does there what it asks for.

export interface Tasks {
  measureText: typeof measureText;
  textToDocx: typeof textToDocx;
  describeStory: typeof describeStory;
  analyzeText(docx: Uint8Array<ArrayBuffer>, givenNames: readonly string[]): Promise<TextAnalysis>;
}

export type Order = {
  [Name in keyof Tasks]: { name: Name; input: Parameters<Tasks[Name]> };
}[keyof Tasks];

export type Report =
  | { type: "step"; step: Parameters<Work["onStep"]> }
  | { type: "done"; result: unknown }
  | { type: "failed"; message: string; status?: Refusal["status"] };

process.on("message", async (order: Order) => {
  try {
    report({ type: "done", result: await carryOut(order) });
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    report({ type: "failed", message, ...(error instanceof Refusal && { status: error.status }) });
  }
});
process.on("disconnect", () => process.exit());

function carryOut({ name, input }: Order): Promise<unknown> {
  switch (name) {
    case "measureText":
      return measureText(...input);
    case "textToDocx":
      return textToDocx(...input);
    case "describeStory":
      return describeStory(...input);
    case "analyzeText":
      return analyzeText(...input, {
        takeTurns: pauseIfDue, // else it would not hear that the service is gone
        onStep: (...step) => report({ type: "step", step }),
      });
  }
}

const report = (news: Report) => void process.send?.(news);
