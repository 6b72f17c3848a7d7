import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import type { Painting } from "../../editor/widget/OpenDocument";
import { Listeners } from "../../model/Listeners";
import { logger } from "../../services/logger";
import { type PlacedEntity, type ToldByPages, tellByPages } from "../../services/tellByPages";
import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import { buildEntityRegex, buildPatternLookup, type EntityMatch } from "../entities/findEntities";
import { scanTextAsync } from "../entities/scanTextAsync";
import { createPageFinder } from "../navigation/pageFinder";
import { rescanLines } from "../overlays/rescan/rescanBlocks";

/** Milliseconds without any change of the pages. */
const REST_MS = 300;

interface OpenPages {
  view: EditorView;
  painting: Painting;
  entities: readonly AnalysisEntity[];
}

/** Null until the pages have been searched, undefined when they can't be. */
type Told = ToldByPages | null | undefined;

/**
 * What the pages of the open editor tell of the story. They are searched for its people, places and things as
 * long as anybody wants to know, and again after each pause in writing.
 */
export class StoryPages {
  #told: Told = null;
  #open: OpenPages | null = null;
  #mentions: { items: readonly EntityMatch[]; itemsDoc: Node | null } = NOT_SEARCHED;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #watcherCount = 0;
  readonly #listeners = new Listeners();

  getSnapshot = () => this.#told;

  subscribe = (listener: () => void): (() => void) => {
    const end = this.#listeners.add(listener);
    if (this.#watcherCount++ === 0) this.#findIn(0);
    return () => {
      end();
      if (--this.#watcherCount > 0) return;
      // The next one shall not be told of pages that have changed since.
      clearTimeout(this.#timer);
      this.#told = null;
    };
  };

  /** Gives back the function that ends it. */
  follow(open: OpenPages): () => void {
    if (open.entities !== this.#open?.entities) this.#mentions = NOT_SEARCHED;
    this.#open = open;
    const end = open.painting.subscribe(() => this.#findIn(REST_MS));
    this.#findIn(0);
    return () => {
      end();
      clearTimeout(this.#timer);
    };
  }

  // Runs on every key press.
  #findIn(delayMs: number): void {
    clearTimeout(this.#timer);
    if (this.#watcherCount > 0) this.#timer = setTimeout(this.#find, delayMs);
  }

  #find = async () => {
    const open = this.#open;
    const pages = open?.painting.getSnapshot()?.pagesContainer;
    if (!open || !pages) return;
    const { doc } = open.view.state;
    try {
      const items = await findMentions(doc, open.entities, this.#mentions);
      if (open !== this.#open) return;
      this.#mentions = { items, itemsDoc: doc };
      // After other letters the pages are painted, and this is asked for again.
      if (doc !== open.view.state.doc || this.#watcherCount === 0) return;
      const placed = placeEntities(open.entities, items, createPageFinder(pages));
      this.#tell(tellByPages(placed, pages.childElementCount));
    } catch (error) {
      logger.warn("[StoryPages] Searching the text failed", { error: String(error) });
      this.#tell(undefined);
    }
  };

  #tell(told: Told): void {
    this.#told = told;
    this.#listeners.tell();
  }
}

const NOT_SEARCHED = { items: [], itemsDoc: null };

async function findMentions(
  doc: Node,
  entities: readonly AnalysisEntity[],
  known: { items: readonly EntityMatch[]; itemsDoc: Node | null },
): Promise<readonly EntityMatch[]> {
  const regex = buildEntityRegex(entities);
  if (!regex) return [];
  const lookup = buildPatternLookup(entities);
  return rescanLines(doc, known, ({ combined, posMap }) =>
    scanTextAsync(combined, posMap, regex, lookup),
  );
}

function placeEntities(
  entities: readonly AnalysisEntity[],
  mentions: readonly EntityMatch[],
  findPage: (pos: number) => number | null,
): PlacedEntity[] {
  const pagesById = new Map(entities.map(({ id }) => [id, new Set<number>()]));
  for (const { entityId, from } of mentions) {
    const page = findPage(from);
    if (page !== null) pagesById.get(entityId)?.add(page - 1);
  }
  return entities.map(({ id, graphNode, canonicalName, type }) => ({
    // That by which the world map knows it.
    id: graphNode?.id ?? id,
    name: canonicalName,
    type,
    pages: [...(pagesById.get(id) ?? [])],
  }));
}
