import { inTurn } from "../store/inTurn";
import { TextProcess } from "../TextProcess";
import type { Tasks } from "../textTasks";

type Bytes = Uint8Array<ArrayBuffer>;

/** Far longer than any book takes. */
const limits = { patienceMs: 30_000 };
const texts = new TextProcess();

// What authors send is read in a process of its own, one text after the other.

export const measureApart = (docx: Bytes) =>
  inTurn("texts", () => texts.run("measureText", [docx], limits));

export const convertApart = (text: Bytes) =>
  inTurn("texts", () => texts.run("textToDocx", [text], limits));

export const describeStoryApart = (...input: Parameters<Tasks["describeStory"]>) =>
  inTurn("texts", () => texts.run("describeStory", input, limits));
