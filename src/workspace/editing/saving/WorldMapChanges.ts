import { updateWorldMapCamera } from "../../../services/endpoints/worldMap";
import type { BookRecord } from "../../../services/records/bookRecord";
import type {
  WorldMapCamera,
  WorldMapCameraUpdate,
  WorldMapPosition,
} from "../../../services/worldMapData";
import type { OpenBook } from "../OpenBook";
import type { AuthorSession } from "../screenParts";

const PERSIST_MS = 400;

/** Where the author moves the notes of one book: at once on the map, and a little later on the service. */
export class WorldMapChanges {
  /** What the book's record lacks, and what the service lacks. */
  #undrawn: WorldMapCameraUpdate = {};
  #unsent: WorldMapCameraUpdate = {};
  #frame?: number;
  #timer?: ReturnType<typeof setTimeout>;
  #requestsUnderWay = 0;

  constructor(
    private readonly openBook: OpenBook,
    /** Always the present one. */
    public session: AuthorSession,
  ) {}

  add = (nodePositions: Record<string, WorldMapPosition>, camera?: WorldMapCamera): void => {
    const change = { nodePositions, ...(camera && { viewTransform: { ...camera } }) };
    this.#undrawn = { ...this.#undrawn, ...change };
    this.#unsent = { ...this.#unsent, ...change };
    this.#frame ??= requestAnimationFrame(this.#draw);
    this.#timer ??= setTimeout(() => this.#send("Failed to persist world map state"), PERSIST_MS);
  };

  /** Sends at once what waits. */
  end(): void {
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame);
    clearTimeout(this.#timer);
    this.#send("Failed to persist world map state on unmount");
  }

  /** The window stays until the service has the last places. */
  holdClosingWindow = (event: BeforeUnloadEvent): void => {
    clearTimeout(this.#timer);
    this.#send("Failed to persist world map state on closing");
    if (this.#requestsUnderWay > 0) event.preventDefault();
  };

  #draw = () => {
    const change = this.#undrawn;
    this.#frame = undefined;
    this.#undrawn = {};
    this.openBook.updateBook((book) => withWorldMap(book, change));
  };

  async #send(failure: string): Promise<void> {
    const update = this.#unsent;
    this.#timer = undefined;
    this.#unsent = {};
    if (Object.keys(update).length === 0) return;
    const { token, userEmail } = this.session;
    this.#requestsUnderWay += 1;
    try {
      await updateWorldMapCamera(this.openBook.getSnapshot().book.id, update, token, userEmail);
    } catch (error) {
      console.error(failure, error);
      // It goes along with the next change, or when the window closes.
      this.#unsent = { ...update, ...this.#unsent };
    }
    this.#requestsUnderWay -= 1;
  }
}

const withWorldMap = (book: BookRecord, change: WorldMapCameraUpdate): BookRecord => ({
  ...book,
  manuscriptAnalysis: {
    ...book.manuscriptAnalysis,
    worldMap: { ...book.manuscriptAnalysis?.worldMap, ...change },
  },
});
