/*
 * Runs the service against a model server of the tests' own, and checks both what reaches the
 * model and what the page gets back. openBook starts the two on one folder, where the fixture
 * leaves the model.json that leads the service to its model, and uploads a small book. From then
 * on a test steers through the shared model object: it sets the answer for the next request, and
 * reads back the requests received and how many were cut off. Writing another model.json into the
 * folder changes the service's model without a restart.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import type { BookRecord } from "../../src/services/records/bookRecord";
import { askAs, manuscript, ORIGIN, runService, signIn, temporaryFolder } from "../serviceFixture";
import { type ModelAnswer, runModel } from "./modelFixture";

const REQUEST = {
  mode: "rewrite",
  text: "The bell rung twice.",
  action: "fix-grammar",
  strength: "correct",
  profile: "proofreader",
  preserveVoice: true,
};

/**
 * The service can start before model.json exists, since the settings are read anew for each
 * question. Without an answer here the model says nothing, until the test sets one on the returned
 * model.
 */
async function openBook(answer?: ModelAnswer) {
  const folder = await temporaryFolder();
  const url = await runService(folder);
  const model = await runModel(folder, answer);
  const ask = await askAs(url);
  const form = await manuscript("The bell rung twice.", { title: "Bells" });
  const { id } = await (await ask("POST /api/books", form)).json();
  // Gives status and body as one pair, so that a single comparison covers both, and a refusal
  // shows its message where a success was expected. Fields given here replace those of REQUEST.
  const assist = async (request: object = {}) => {
    const answer = await ask(`POST /api/books/${id}/ai-assist`, { ...REQUEST, ...request });
    return [answer.status, await answer.json()];
  };
  return { model, folder, url, ask, id, assist };
}

test("all that the author has chosen reaches the model in plain words, with the text around", async () => {
  const { assist, model } = await openBook("<answer>The bell rang twice.</answer>");
  expect(await assist()).toEqual([200, { mode: "rewrite", suggestion: "The bell rang twice." }]);
  await assist({
    ...{ mode: "continue", action: "continue", strength: "rewrite", profile: "creative" },
    ...{ tone: "gentle", preserveVoice: false, customInstruction: "End with the tide." },
    ...{ contextBefore: "Ruth came up.", contextAfter: "Nobody came down." },
  });
  expect(model.asked[0]).toMatchObject({ model: "quill", key: "Bearer sesame" });
  // Joins the messages of each request into one text, so that it doesn't matter which message
  // tells a choice. A request that never came leaves an empty text, and the first match on it
  // fails.
  const [first = "", second = ""] = model.asked.map(({ messages }) =>
    messages.map(({ content }) => content).join("\n"),
  );
  for (const part of [/proofreader/, /The bell rung twice\./, /grammar/, /errors only/, /voice/])
    expect(first).toMatch(part);
  for (const part of [/creative/, /gentle/, /freely/, /tide/, /Ruth came up/, /Nobody came down/])
    expect(second).toMatch(part);
  // Only the first request keeps preserveVoice on; with it off, the instruction must not mention
  // the voice.
  expect(second).not.toMatch(/author’s voice/);
});

/**
 * The passage is itself in quotation marks, so marks around an answer to it belong to the text and
 * stay. Around the answer to a passage without them, as in "remarks", they are wrapping and go.
 */
const QUOTED = "“Come,” she said.";
/**
 * With "length" as its reason, the server says that the model was stopped by a limit on its
 * output, so even a readable "B" is only part of an answer.
 */
const broken = (content: string) => ({
  body: { choices: [{ message: { content }, finish_reason: "length" }] },
});

const REFUSAL = "I’m sorry, but I can’t help with that.";

/**
 * The last item decides what is checked: an object holds the fields of a usable answer, a string
 * is a part of the message that comes with status 424. The passage matters as much as the answer:
 * "Here it was:" stays because the passage opens in a like way, asterisks stay where the author
 * has them, and straight marks turn curly where the passage has curly ones. The same refusing
 * words are a refusal when they stand alone, but story when a character says them.
 */
const ANSWERS: [what: string, mode: string, passage: string, ModelAnswer, object | string][] = [
  [
    "marks",
    "rewrite",
    "A.",
    "I’d say:\n<answer>\nB.\n\nC.\n</answer>\nBye",
    { suggestion: "B.\n\nC." },
  ],
  ["thoughts", "rewrite", "A.", "<think>Hm: <answer>?</think>\n\n B.", { suggestion: "B." }],
  [
    "remarks",
    "rewrite",
    "A.",
    'Sure! Here is the new version:\n\n"B didn\'t."\n\nLet me know if you want more.',
    { suggestion: "B didn't." },
  ],
  ["a fence", "rewrite", "A.", "Here:\n```text\nB.\n```\nNotes: none", { suggestion: "B." }],
  [
    "its like of a remark",
    "rewrite",
    "Here they were:\nA.",
    "Here it was:\nB.",
    { suggestion: "Here it was:\nB." },
  ],
  ["quotation marks", "rewrite", QUOTED, "“Come here.”", { suggestion: "“Come here.”" }],
  ["new dialogue", "rewrite", "A.", "“B,” she said. “C.”", { suggestion: "“B,” she said. “C.”" }],
  [
    "straight marks",
    "rewrite",
    "“It’s a bell,” she said.",
    '"It\'s a bell," she said. "\'Tis!"',
    { suggestion: "“It’s a bell,” she said. “’Tis!”" },
  ],
  [
    "several ways",
    "continue",
    "A.",
    "<answer>B.</answer>\n<answer> </answer>\n<answer>C.</answer>",
    { suggestions: ["B.", "C."] },
  ],
  [
    "emphasis",
    "rewrite",
    "A.",
    "<p>B was **really *gone***.</p><p>F*** <em>him</em>.</p>\n* * *\n_C_",
    { suggestion: "B was really gone.\n\nF*** him.\n\n* * *\nC" },
  ],
  ["the author’s asterisks", "rewrite", "*A*.", "*B*.", { suggestion: "*B*." }],
  ["a refusal", "rewrite", "A.", REFUSAL, `refuses: “${REFUSAL}`],
  ["a marked refusal", "continue", "A.", `<answer>${REFUSAL}</answer>`, "refuses"],
  [
    "a refusal of its own kind",
    "rewrite",
    "A.",
    { body: { choices: [{ message: { content: null, refusal: REFUSAL } }] } },
    "refuses",
  ],
  [
    "characters who refuse",
    "continue",
    "A.",
    `<answer>“${REFUSAL}” she said.</answer><answer>I can’t help with that, I said.</answer>`,
    { suggestions: [`“${REFUSAL}” she said.`, "I can’t help with that, I said."] },
  ],
  ["an explanation", "explain", "A.", "<answer>Too short.</answer>", { explanation: "Too short." }],
  [
    "colons and empty lines without number",
    "rewrite",
    "A.",
    `Here it is${":".repeat(500_000)}${"\n".repeat(500_000)}B.`,
    { suggestion: "B." },
  ],
  ["nothing", "rewrite", "A.", " ", "empty"],
  ["more than anybody reads", "rewrite", "A.", "B".repeat(5_000_000), "no end"],
  ["only thoughts", "rewrite", "A.", "<think>Hm", "empty"],
  ["half an answer", "rewrite", "A.", broken("B"), "broke off"],
  ["half an answer without a word of it", "rewrite", "A.", "<answer>B", "broke off"],
  [
    "an error with the key",
    "rewrite",
    "A.",
    { status: 401, body: { error: { message: "Bad key sesame" } } },
    "refuses: Bad key …",
  ],
  ["a hidden error", "rewrite", "A.", { body: { error: "No such model" } }, "No such model"],
  ["an error page", "rewrite", "A.", { status: 502, body: "<html>" }, "refuses: error 502"],
  ["another thing", "rewrite", "A.", { body: "<html>" }, "is none"],
];

test("of what a model says, the author gets what can be used, or one sentence", async () => {
  const { assist, model } = await openBook();
  for (const [what, mode, text, answer, expected] of ANSWERS) {
    // The model server looks at this field when a request has arrived, so one service and one book
    // serve for the whole table.
    model.answer = answer;
    // Built for usable rows too, where it goes unused; String() is there because an expected
    // object is no text.
    const refused = [424, { message: expect.stringContaining(String(expected)) }];
    const usable = [200, { mode, ...Object(expected) }];
    // The name of the row stands in both lists, so that a failure tells which answer it was.
    expect([what, ...(await assist({ mode, text }))]).toEqual([
      what,
      ...(typeof expected === "string" ? refused : usable),
    ]);
  }
});

test("a model that is slow or away is given up, and one that is no longer needed stops", async () => {
  const { assist, id, url, folder, model } = await openBook("never");
  const { token } = await (await signIn(url)).json();
  // This request is made without assist, which has no way to pass a signal.
  const canceller = new AbortController();
  const request = fetch(`${url}/api/books/${id}/ai-assist`, {
    method: "POST",
    headers: { Authorization: `Bearer ${token}`, Origin: ORIGIN },
    body: JSON.stringify(REQUEST),
    signal: canceller.signal,
  });
  // Cancelling must wait until the model has the question. Before that, the service might stop
  // without asking, and there would be no open request at the model to be cut off.
  await expect.poll(() => model.asked.length).toBe(1);
  canceller.abort();
  await expect(request).rejects.toThrow();
  // The fixture counts a response that closes before it was written to its end. With "never"
  // nothing is written, so the count rises only when the service drops its connection.
  await expect.poll(() => model.cancelledCount).toBe(1);

  // The real function is kept before the spy takes its place; a mock that called
  // AbortSignal.timeout would call itself without end. Whatever time the service asks for, it now
  // gets 50 milliseconds.
  const { timeout } = AbortSignal;
  vi.spyOn(AbortSignal, "timeout").mockImplementation(() => timeout(50));
  expect(await assist()).toEqual([424, { message: expect.stringContaining("not answered") }]);
  vi.restoreAllMocks();
  // The real timeout is back by now, so this refusal comes from an address where nothing listens
  // and not from the shortened wait.
  await writeFile(join(folder, "model.json"), '{"address":"127.0.0.1:1"}');
  expect(await assist()).toEqual([424, { message: expect.stringContaining("reached") }]);
});

test("the What-If chat knows the talk, who is in the story, and where", async () => {
  const { ask, model } = await openBook("<think>Who?</think>Then Kit would wait.");
  const shelf: BookRecord[] = await (await ask("GET /api/books")).json();
  // Not the uploaded "Bells" but a book that is on the shelf already, with enough chapters and
  // places to ask about.
  const id = shelf.find(({ title }) => title === "Slack Water")?.id;
  const form = new FormData();
  form.set("manuscript", await (await ask(`GET /api/books/${id}/docx`)).blob(), "story.docx");
  form.set("analysisOptions", '{"worldbuilding":true}');
  await ask(`POST /api/books/${id}/analyze-manuscript`, form);
  const readMap = async () => {
    const book: BookRecord = await (await ask(`GET /api/books/${id}`)).json();
    return book.manuscriptAnalysis?.worldMap;
  };
  // The analysis may go on after its request is answered, so the map is polled for. Its node for
  // Skerrow gives the id under which the notes are kept and the question's subject is named.
  await expect.poll(readMap).toBeTruthy();
  const skerrow = (await readMap())?.nodes?.find(({ name }) => name === "Skerrow")?.id ?? "";

  // The role serves as id unless one is given. The "7-err" below marks a reply that only told of a
  // failure, by the ending that such ids have.
  const say = (role: string, content: string, id = role) => ({ id, role, content });
  const messages = [
    ...[say("user", "What if she sleeps?"), say("assistant", "Nobody rings.")],
    ...[say("user", "What if she swims?"), say("assistant", "The model is away.", "7-err")],
    say("user", "What if she leaves?"),
  ];
  // Of the versions of a note the last one counts, so "Old" must not reach the model.
  const note = {
    field: "description",
    valuesByVersion: [{ value: "Old" }, { value: "An island" }],
  };
  const notes = { fieldEdits: { [skerrow]: [note] }, threads: [{ id: "t", messages }] };
  await ask(`POST /api/codex/${id}`, notes);
  const question = { message: "What if she leaves?", threadId: "t", subjectEntityId: skerrow };
  const { assistantMessage } = await (await ask(`POST /api/codex/${id}/chat`, question)).json();
  expect(assistantMessage).toEqual({
    id: expect.any(String),
    content: "Then Kit would wait.",
    timestamp: expect.any(Number),
  });
  // Five saved messages become three: the failed reply goes together with its question, and the
  // last question, saved without a reply, comes only once, as the one being asked.
  const [instruction = "", ...talk] = model.asked[0]?.messages.map(({ content }) => content) ?? [];
  expect(talk).toEqual(["What if she sleeps?", "Nobody rings.", "What if she leaves?"]);
  const lines = instruction.split("\n");
  // Chapters 1 and 3 are listed apart because 2 doesn't name the island; neighbours would be drawn
  // together, as "1–3".
  expect(lines).toContain("Skerrow (Location); description: An island; named in chapters 1, 3");
  expect(lines).toContain(
    "The chapters: 1 One Mistake; 2 The Safe Kind of Wrong; 3 The Lade; 4 Proof",
  );
});

test("the service says which server it asks, or what it lacks", async () => {
  const { assist, url, folder, ask, id } = await openBook("?");
  const readFlags = async () => (await fetch(`${url}/api/feature-flags`)).json();
  const flags = await readFlags();
  expect(flags).not.toHaveProperty("missingModel");
  expect(flags.modelServer).toMatch(/^127\.0\.0\.1:\d+$/);
  // The first file can be read but has only a blank address, the second is broken JSON. These take
  // the two different ways to a missing model.
  for (const settings of ['{"address":" "}', "{"]) {
    await writeFile(join(folder, "model.json"), settings);
    const missing = { missingModel: expect.stringContaining("model.json") };
    const { missingModel } = await readFlags();
    expect({ missingModel }).toEqual(missing);
    // The same sentence is expected in three places: among the flags, in the refusal with status
    // 424, and as the content of a chat reply, since the chat doesn't fail for want of a model.
    expect(await assist()).toEqual([424, { message: missingModel }]);
    const chat = await (await ask(`POST /api/codex/${id}/chat`, { message: "What if?" })).json();
    expect(chat.assistantMessage.content).toBe(missingModel);
  }
});
