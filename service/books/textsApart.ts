import { inTurn } from "../store/inTurn";
import { TextProcess } from "../TextProcess";
import type { Tasks } from "../textTasks";

/** Far longer than any book takes, also on a busy machine. */
const limits = { patienceMs: 120_000 };
const texts = new TextProcess();

/** What authors send is read in a process of its own, one text after the other. */
const apart =
  <Name extends keyof Tasks>(name: Name) =>
  (...input: Parameters<Tasks[Name]>) =>
    inTurn("texts", () => texts.run(name, input, limits));

export const unpackApart = apart("unpackForm");
export const measureApart = apart("measureText");
export const convertApart = apart("textToDocx");
export const describeStoryApart = apart("describeStory");
