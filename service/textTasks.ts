import { readFile } from "node:fs/promises";
import { pauseIfDue } from "../src/model/pauseIfDue";
import { analyzeText, type Work } from "./analysis/analyzeText";
import { measureText } from "./books/measureText";
import { textToDocx } from "./books/textToDocx";
import { unpackForm } from "./books/unpackForm";
import { describeStory } from "./model/whatIf/describeStory";
import type { Refusal } from "./Refusal";
import { writeToDisk } from "./store/writeWhole";

// Runs in the process that `TextProcess` starts, and does there what it asks for. Texts come by the paths of
// their files, so that the service never holds one.

const tasks = {
  unpackForm,
  measureText: async (file: string) => measureText(await readFile(file)),
  /** The DOCX takes the place of the plain text. */
  textToDocx: async (file: string) => writeToDisk(file, await textToDocx(await readFile(file))),
  describeStory: async (file: string, ...about: Rest<typeof describeStory>) =>
    describeStory(await readFile(file), ...about),
  analyzeText: async (file: string, givenNames: readonly string[]) =>
    analyzeText(await readFile(file), givenNames, {
      takeTurns: pauseIfDue, // else it would not hear that the service is gone
      onStep: (...step) => report({ type: "step", step }),
    }),
};

type Rest<Task extends (...input: never[]) => unknown> =
  Parameters<Task> extends [unknown, ...infer Others] ? Others : never;

export type Tasks = typeof tasks;

export interface Order {
  name: keyof Tasks;
  input: unknown[];
}

export type Report =
  | { type: "step"; step: Parameters<Work["onStep"]> }
  | { type: "done"; result: unknown }
  | { type: "failed"; message: string; status?: Refusal["status"]; code?: string };

process.on("message", async ({ name, input }: Order) => {
  try {
    const task = tasks[name] as (...input: unknown[]) => Promise<unknown>;
    report({ type: "done", result: await task(...input) });
  } catch (error) {
    const { message, status, code } = error as Refusal & NodeJS.ErrnoException;
    report({ type: "failed", message, status, code });
  }
});
process.on("disconnect", () => process.exit());

const report = (news: Report) => void process.send?.(news);
