/*
 * Runs WorldMapChanges on a faked clock and records the body of each request, to check when moved
 * notes reach the book's record and when they reach the service. Both waits start with the first
 * change of a burst, and later changes join them without starting them anew.
 */
import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { OpenBook } from "../OpenBook";
import { WorldMapChanges } from "./WorldMapChanges";

const FRAME_MS = 16;
const place = (x: number) => ({ quay: { x, y: 0 } });
const camera = { k: 2, x: 0, y: 0 };

let sent: unknown[];
let openBook: OpenBook;
let changes: WorldMapChanges;
beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  vi.stubGlobal("requestAnimationFrame", (draw: () => void) => setTimeout(draw, FRAME_MS));
  // The faked timers must be in place by now, because clearTimeout is read here at once and has to
  // be the faked one.
  vi.stubGlobal("cancelAnimationFrame", clearTimeout);
  sent = [];
  vi.stubGlobal("fetch", async (_address: string, { body }: { body: string }) => {
    sent.push(JSON.parse(body));
    return Response.json({});
  });
  vi.spyOn(console, "debug").mockReturnValue();
  openBook = new OpenBook({
    book: { id: "tides", manuscriptAnalysis: { worldMap: { nodes: [{ id: "quay" }] } } },
    docxBuffer: new ArrayBuffer(0),
    onBookUpdated: () => {},
    onReopen: () => {},
  });
  const session = { token: "a token", userEmail: "", user: {}, onUserRefresh: () => {} } as const;
  changes = new WorldMapChanges(openBook, session);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const shownMap = () => openBook.getSnapshot().book.manuscriptAnalysis?.worldMap;

test("the latest places are on the map in the next frame, and on the service once for each burst", async () => {
  changes.add(place(1), camera);
  changes.add(place(2)); // in the same frame
  await vi.advanceTimersByTimeAsync(FRAME_MS);
  const nodes = [{ id: "quay" }];
  expect(shownMap()).toEqual({ nodes, nodePositions: place(2), viewTransform: camera });

  await vi.advanceTimersByTimeAsync(300);
  changes.add(place(3));
  // The clock goes from 316 to 416 ms, past the 400 ms counted from the first add. The third place
  // did not put the request off, and the camera of the first add is still in it.
  await vi.advanceTimersByTimeAsync(400 - 300);
  expect(sent).toEqual([{ nodePositions: place(3), viewTransform: camera }]);

  const close = () => {
    const closing = new Event("beforeunload", { cancelable: true });
    changes.holdClosingWindow(closing);
    return closing.defaultPrevented ? "waits" : "closes";
  };
  changes.add(place(4));
  expect(close()).toBe("waits");
  await vi.advanceTimersByTimeAsync(0);
  // The first close sent the places, so the second finds nothing unsent and no request under way.
  // Taking that request out leaves one in `sent` for the check below.
  expect([close(), sent.splice(1)]).toEqual(["closes", [{ nodePositions: place(4) }]]);

  // An empty record of places still counts as a change: it replaces the earlier places and is
  // sent.
  changes.add({}); // the author has the notes arranged anew
  changes.end();
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent.slice(1)).toEqual([{ nodePositions: {} }]);
});

test("what the service did not get goes along with the next change", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("Failed to fetch")));
  changes.add(place(1), camera);
  await vi.advanceTimersByTimeAsync(10_000);
  vi.stubGlobal("fetch", fetch);
  // The failed update was put back as unsent. The new places replace its places, while its camera,
  // which this change lacks, goes along.
  changes.add(place(2));
  await vi.advanceTimersByTimeAsync(400);
  expect(sent).toEqual([{ nodePositions: place(2), viewTransform: camera }]);
});
