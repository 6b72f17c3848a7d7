/*
 * Drives the analysis and notebook routes through a running service, as the page does, and checks
 * what is told and what is kept. Each test gets its book from newBook, which starts a service for
 * it. The answer to an analysis request only says that the work was accepted, so the tests poll
 * with whenOver until no progress is reported, and only then read the book. Entities are compared
 * by id under their names, since the ids have to survive a later run.
 */
import { expect, test } from "vitest";
import type { BookStatus } from "../../src/services/records/analysisStatus";
import type { BookRecord } from "../../src/services/records/bookRecord";
import {
  type Ask,
  askAs,
  docxOf,
  manuscript,
  runService,
  temporaryFolder,
} from "../serviceFixture";

/**
 * One scene names Anna 4 times, Bruno and Lisbon 3 times, Clara and Porto twice. Expected counts
 * below rest on this wording.
 */
const SCENE = `“Is Anna in Lisbon?” asked Bruno. He had come from Lisbon to Porto by train.
Clara laughed. “Anna said nothing,” said Clara. “Nobody stays in Porto.”
Anna came in. She looked at Bruno. “I was in Lisbon,” said Anna. “Bruno knows why.”
`;

/**
 * With a folder given, a second service can be started on the same data later.
 */
async function newBook(text: string, folder?: string) {
  const url = await runService(folder);
  const ask = await askAs(url);
  const answer = await ask("POST /api/books", await manuscript(text, { title: "Trains" }));
  const { id }: BookRecord = await answer.json();
  return { ask, id, path: `/api/books/${id}` };
}

/**
 * Separate from analyze, so that a test can have the form ready before it starts the run that is
 * to be overtaken.
 */
async function requestFor(text: string, options: object = { worldbuilding: true }) {
  const form = new FormData();
  form.set("manuscript", new File([await docxOf(text)], "novel.docx"));
  form.set("analysisOptions", JSON.stringify(options));
  return form;
}

const analyze = async (ask: Ask, path: string, text: string, options?: object) =>
  ask(`POST ${path}/analyze-manuscript`, await requestFor(text, options));

const statusOf = async (ask: Ask, path: string): Promise<BookStatus> =>
  (await ask(`GET ${path}/status`)).json();

/**
 * Asks again without a pause until the progress is gone. That is so after a failure as well as
 * after a success, so the caller has to check which it was. While a run is under way, the book
 * must not count as analysed.
 */
async function whenOver(ask: Ask, path: string): Promise<BookStatus> {
  for (;;) {
    const status = await statusOf(ask, path);
    if (!status.analysisProgress) return status;
    expect(status.manuscriptAnalysisComplete).toBe(false);
  }
}

const read = async (ask: Ask, path: string): Promise<BookRecord> =>
  (await ask(`GET ${path}`)).json();

/** The ids of the entities, by their names. */
const entitiesOf = ({ manuscriptAnalysis }: BookRecord) =>
  Object.fromEntries((manuscriptAnalysis?.worldMap?.nodes ?? []).map(({ id, name }) => [name, id]));

test("an analysis tells who is in the story, on which pages, and with whom", async () => {
  const { ask, path } = await newBook(SCENE);
  const all = {
    worldbuilding: true,
    characterAnalysis: true,
    nlpAnalysis: true,
    fullCritique: true,
  };
  const started = await analyze(ask, path, SCENE.repeat(30), all);
  expect(await started.json()).toEqual({ status: "accepted" });
  // Pacing was not among the options, so it has no data even though every run measures it.
  expect(await whenOver(ask, path)).toMatchObject({
    manuscriptAnalysisComplete: true,
    lastAnalysisRunSummary: {},
    analysisOptionStatus: { worldbuilding: { hasData: true }, pacingAnalysis: { hasData: false } },
  });

  const book = await read(ask, path);
  const { worldMap, characterAnalysis, nlpAnalysis, ...others } = book.manuscriptAnalysis ?? {};
  const { Anna = "", Bruno, Clara, Lisbon } = entitiesOf(book);
  expect(characterAnalysis?.characters?.map(({ id }) => id).sort()).toEqual(
    [Anna, Bruno, Clara].sort(),
  );
  // 3 mentions in a scene, times 30 scenes.
  expect(nlpAnalysis?.entities?.topPlaces).toContainEqual({
    id: Lisbon,
    text: "Lisbon",
    count: 90,
  });
  // Both are in every scene, so they share all 4 pages. Readers see pages counted from 1, while
  // the entities store them from 0.
  expect(worldMap?.details?.[Anna]?.relationships).toContainEqual({
    targetName: "Bruno",
    type: "Together on 4 pages",
    description: "Pages 1–4",
  });
  // The page replays the story by pages only if each has its entry.
  expect(book).toMatchObject({ pageCount: 4, pagesAnalysisComplete: true });
  expect([book.pageCritiques?.length, book.pageEntityMentions?.length]).toEqual([4, 4]);
  expect(book.pageEntityMentions?.[0]?.entities).toContain("Anna");
  // What was not asked for, or needs judgement, is absent.
  expect(Object.keys(others)).toEqual(["repetitionAnalysis"]);
});

test("a later analysis keeps the ids, and what the author changed", async () => {
  const { ask, id, path } = await newBook(SCENE);
  // Two scenes, because one names Clara and Porto only twice, too seldom to be found.
  await analyze(ask, path, SCENE.repeat(2));
  await whenOver(ask, path);
  const { Anna, Bruno, Clara, Lisbon, Porto } = entitiesOf(await read(ask, path));

  const added = { name: "the lantern", type: "Item", description: "It never burns.", role: "" };
  const answer = await (await ask(`POST ${path}/world-map/entity`, added)).json();
  const { "the lantern": lantern = "" } = entitiesOf(answer);
  // The later text still names Porto 4 times, so it would come back if the removal were not
  // remembered.
  await ask(`DELETE ${path}/world-map/entity/${Porto}`);
  // The text names Anna more often, and so the analysis comes upon her first.
  const merge = { sourceEntityId: Anna, targetEntityId: Clara };
  await ask(`POST ${path}/world-map/entity/merge`, merge);
  const arrangement = { nodePositions: { [Bruno ?? ""]: { x: 1, y: 2 } } };
  await ask(`PATCH ${path}/world-map`, arrangement);

  // Lisbon has another name by now, and the author's notes on it are still to be merged.
  const note = { field: "role", valuesByVersion: [{ value: "Home" }] };
  await ask(`POST /api/codex/${id}`, { fieldEdits: { [Lisbon ?? ""]: [note] }, threads: [] });
  const renamed = SCENE.replaceAll("Lisbon", "Sintra");
  // The lantern is named just once here. That is enough because the names the author added are
  // looked for in any case.
  await analyze(ask, path, `${renamed}Bruno took the lantern. ${renamed}`);
  await whenOver(ask, path);
  const book = await read(ask, path);
  const { Sintra } = entitiesOf(book);
  // Anna has become part of Clara and Porto stays removed. Lisbon is still there although the text
  // no longer names it, because the author's note hangs on its id.
  expect(entitiesOf(book)).toEqual({ Bruno, Clara, Lisbon, Sintra, "the lantern": lantern });
  const { details, nodePositions } = book.manuscriptAnalysis?.worldMap ?? {};
  expect(details?.[lantern]).toMatchObject({ description: "It never burns." });
  expect(details?.[lantern]?.relationships?.map(({ targetName }) => targetName)).toContain("Bruno");
  expect(nodePositions).toEqual(arrangement.nodePositions);
});

test("a newer analysis cancels the one that is under way", async () => {
  // So long a text keeps the first run busy until the second request arrives.
  const { ask, id, path } = await newBook(SCENE.repeat(3000));
  const newer = await requestFor("Dora slept. Dora said nothing. “Dora!” said Dora.");
  const { jobId } = await (await ask("POST /api/analyze-batch/start", { bookId: id })).json();
  await ask(`POST ${path}/analyze-manuscript`, newer);
  // The status of the book follows the newest run. How the older one ended can only be asked by
  // its job id.
  await whenOver(ask, path);
  const job = await ask(`GET /api/analyze-batch/status/${jobId}`);
  expect(await job.json()).toMatchObject({
    state: "failed",
    error: expect.stringContaining("newer"),
  });
  const book = await read(ask, path);
  expect(Object.keys(entitiesOf(book))).toEqual(["Dora"]);
  // Nothing is repeated, and an empty result would count as one.
  expect(Object.keys(book.manuscriptAnalysis ?? {})).toEqual(["worldMap", "nlpAnalysis"]);
});

test("an analysis that fails says why, also after a restart", async () => {
  const folder = await temporaryFolder();
  const { ask, path } = await newBook(SCENE, folder);
  // A blank manuscript is accepted at first and refused only once the run has counted its words.
  await analyze(ask, path, " ");
  const failed = {
    manuscriptAnalysisComplete: false,
    analysisError: { message: "The manuscript has no text yet." },
  };
  expect(await whenOver(ask, path)).toEqual(failed);
  // The second service has no runs in memory, so it can know of the failure only from the folder.
  const askLater = await askAs(await runService(folder));
  expect(await statusOf(askLater, path)).toEqual(failed);

  // This service finds a run that it doesn't carry out itself.
  await analyze(ask, path, SCENE.repeat(3000));
  // The folder says "running", but the service asked here has no such run, which it takes for one
  // that was cut off.
  const cutOff = await statusOf(askLater, path);
  expect(cutOff.analysisError).toEqual({ message: expect.stringContaining("interrupted") });
  await whenOver(ask, path);

  // The full critique was accepted beside other options above, but alone it leaves nothing to be
  // done.
  const judgement = await analyze(ask, path, SCENE, { fullCritique: true });
  expect(judgement.status).toBe(400);
});

test("the notebook is kept", async () => {
  const { ask, id } = await newBook(SCENE);
  const codex = `/api/codex/${id}`;
  expect(await (await ask(`GET ${codex}`)).json()).toMatchObject({ fieldEdits: {}, threads: [] });
  const idea = { id: "s1", title: "What if", body: "…" };
  await ask(`POST ${codex}/speculative`, idea);
  // Edits with the same begunAt belong to one stretch of writing, and the later timestamp wins.
  const edit = (value: string, timestamp: number, begunAt: number) => ({
    entityId: "anna",
    field: "role",
    valuesByVersion: [{ value, provenance: "user", timestamp, begunAt }],
  });
  // From two windows, of which one is still being written in.
  for (const anna of [edit("Hero", 2, 1), edit("Villain", 3, 3), edit("Heroine", 4, 1)]) {
    // The empty speculativeEntries must not wipe out the idea stored before.
    const state = { bookId: id, userId: "anna", fieldEdits: { anna: [anna] }, threads: [] };
    await ask(`POST ${codex}`, { ...state, conflicts: [], speculativeEntries: [] });
  }
  const { fieldEdits, speculativeEntries } = await (await ask(`GET ${codex}`)).json();
  expect(speculativeEntries).toEqual([idea]);
  // "Heroine" replaces "Hero", since both were begun at 1. "Villain", begun at 3, stays beside it,
  // after the one with the later timestamp.
  expect(fieldEdits.anna).toMatchObject([
    { valuesByVersion: [{ value: "Heroine" }, { value: "Villain" }] },
  ]);
});
