/*
 * Checks what readers of the analysis data see while an entity is being deleted and after the
 * service has answered. `Host` keeps the book in state and feeds updates back to the provider,
 * `Reader` hands out the data of each render, and the test decides when the stubbed request is
 * answered.
 */
import { useState } from "react";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test, vi } from "vitest";
import type { BookRecord } from "../../services/records/bookRecord";
import { type AnalysisData, useAnalysisData } from "./AnalysisData";
import { AnalysisDataProvider } from "./AnalysisDataProvider";

const BOOK: BookRecord = {
  id: "book",
  manuscriptAnalysis: {
    characterAnalysis: {
      characters: [
        { id: "a", name: "Ann" },
        { id: "b", name: "Bo" },
      ],
    },
  },
};

function Host({ onData }: { onData: (data: AnalysisData) => void }) {
  const [book, setBook] = useState(BOOK);
  return (
    <AnalysisDataProvider book={book} onUpdateBook={setBook} token="token">
      <Reader onData={onData} />
    </AnalysisDataProvider>
  );
}

function Reader({ onData }: { onData: (data: AnalysisData) => void }) {
  onData(useAnalysisData());
  return null;
}

test.each([
  ["is gone at once", 200, ["Bo"]],
  ["stays gone when the service does not know it", 404, ["Bo"]],
  ["comes back when the service refuses", 403, ["Ann", "Bo"]],
])("a deleted entity %s", async (_what, status, names) => {
  let answer = (_answer: Response) => {};
  // The request stays open until `answer` is called, which leaves time to see the list before any
  // reply.
  vi.stubGlobal("fetch", () => new Promise<Response>((resolve) => (answer = resolve)));
  const root = createRoot(document.createElement("div"));
  onTestFinished(() => {
    root.unmount();
    vi.unstubAllGlobals();
  });
  let data: AnalysisData | undefined;
  root.render(<Host onData={(newest) => (data = newest)} />);
  const readNames = () => data?.entities.entityList.map((entity) => entity.canonicalName);
  await expect.poll(readNames).toEqual(["Ann", "Bo"]);

  const deletion = data?.deleteEntity("a");
  // Ann must be gone while the request is still open, whatever the status will be.
  await expect.poll(readNames).toEqual(["Bo"]);
  answer(Response.json({}, { status }));
  await deletion;
  // After 200 or 404 she stays away; after 403 the list is whole again, in its old order.
  await expect.poll(readNames).toEqual(names);
});
