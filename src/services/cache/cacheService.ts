/*
 * Caches values by key in IndexedDB, each with an expiry and perhaps a version, and counts hits
 * and misses. Reads and writes first ask `#open` for the database, which they share; without one,
 * a read answers null and a write does nothing. The counters live in memory, are written to a
 * store of their own at each change, and are loaded from there when the database is opened.
 * Reading passes over expired entries but leaves them in place until `cleanup` is called or the
 * key is set again.
 */
import { type DBSchema, type IDBPDatabase, openDB } from "idb";

interface CacheEntry {
  key: string;
  data: unknown;
  /** Times are milliseconds since 1970. */
  expiry: number;
  /**
   * Absent unless the caller gave one; a read that asks for a version then misses.
   */
  version?: string;
  createdAt: number;
  /**
   * Renewed by a hit, which leaves `expiry` as it was.
   */
  lastAccessed: number;
  /** Characters of the entry as JSON, counted once: book lists are long. */
  size: number;
}

export interface CacheOptions {
  /** Seconds. */
  ttl: number;
  version?: string;
}

export interface CacheMetrics {
  /**
   * From 0 to 1: two hits in three requests give about 0.67.
   */
  hitRate: number;
  totalRequests: number;
  cacheHits: number;
  cacheMisses: number;
  totalSize: number;
  averageResponseTime: number;
}

interface CacheSchema extends DBSchema {
  cache: { key: string; value: CacheEntry; indexes: { expiry: number; version: string } };
  metrics: { key: string; value: CacheMetrics & { key: string } };
}

/**
 * Counters are replaced as a whole and not changed in place, so this object can serve both as the
 * start and as what `clear` returns to.
 */
const NO_METRICS: CacheMetrics = {
  hitRate: 0,
  totalRequests: 0,
  cacheHits: 0,
  cacheMisses: 0,
  totalSize: 0,
  averageResponseTime: 0,
};

/**
 * Keeps answers of the service on this machine. It only saves time: whatever fails here counts as a
 * miss and never reaches the caller.
 */
export class CacheService {
  /**
   * The promise is kept rather than the database, so calls that come during the opening wait for
   * the same one.
   */
  #opening?: Promise<IDBPDatabase<CacheSchema> | undefined>;
  #metrics = NO_METRICS;

  async init(): Promise<void> {
    await this.#open();
  }

  /**
   * Null stands for a missing or expired entry, another version, a failed read or no database.
   * `Value` is the caller's claim: the data is not checked against it.
   */
  async get<Value>(key: string, { version }: { version?: string } = {}): Promise<Value | null> {
    const database = await this.#open();
    if (!database) return null;
    let hit: CacheEntry | undefined;
    try {
      // One transaction, so that an entry deleted in between doesn't come back.
      const { store, done } = database.transaction("cache", "readwrite");
      const entry = await store.get(key);
      const isFresh = entry !== undefined && entry.expiry > Date.now();
      if (isFresh && (version === undefined || entry.version === version)) hit = entry;
      const written = hit && store.put({ ...hit, lastAccessed: Date.now() });
      // Nobody waits for this: a whole book may have to be written.
      Promise.all([written, done]).catch(reportGet);
    } catch (error) {
      reportGet(error);
    }
    // If the read failed, `hit` is still unset and the request counts as a miss.
    this.#count(hit);
    return hit ? (hit.data as Value) : null;
  }

  /**
   * Replaces what the key held. It resolves even when nothing could be stored, so callers can't
   * rely on finding the entry later.
   */
  async set(key: string, data: unknown, options: CacheOptions): Promise<void> {
    const database = await this.#open();
    if (!database) return;
    try {
      await this.#put(database, key, data, options);
    } catch (error) {
      // IndexedDB refuses values that it can't clone, such as functions, with this error. Only
      // then is a second attempt worth making.
      if (error instanceof DOMException && error.name === "DataCloneError") {
        await this.#putPlainCopy(database, key, data, options, error);
      } else {
        console.error("Cache set error:", error);
      }
    }
  }

  delete = (key: string) =>
    this.#change("Cache delete error:", (database) => database.delete("cache", key));

  /** Removes every entry whose key contains the pattern. */
  deletePattern = (pattern: string) =>
    this.#change("Cache delete pattern error:", async (database) => {
      const { store, done } = database.transaction("cache", "readwrite");
      for (const key of await store.getAllKeys()) {
        // The deletions are not awaited singly: `done` resolves when the transaction has completed
        // with all of them.
        if (key.includes(pattern)) store.delete(key);
      }
      await done;
    });

  clear = () =>
    this.#change("Cache clear error:", async (database) => {
      await database.clear("cache");
      // The counters lie in another store, which clearing the entries doesn't touch.
      this.#storeMetrics(NO_METRICS);
    });

  /** Removes what has expired. */
  cleanup = () =>
    this.#change("Cache cleanup error:", async (database) => {
      const { store, done } = database.transaction("cache", "readwrite");
      // The bound includes the present moment, as `get` wants an expiry that is still to come.
      const expired = IDBKeyRange.upperBound(Date.now());
      for (const key of await store.index("expiry").getAllKeys(expired)) store.delete(key);
      await done;
    });

  getMetrics = (): CacheMetrics => ({ ...this.#metrics });

  /** Undefined when the page has no database; the next call tries again. */
  #open() {
    // The failure is caught inside the shared promise, so callers need only check for undefined.
    this.#opening ??= this.#openDatabase().catch((error: unknown) => {
      console.error("Failed to initialize cache service:", error);
      this.#opening = undefined;
      return undefined;
    });
    return this.#opening;
  }

  async #openDatabase() {
    const database = await openDB<CacheSchema>("VantorelCache", 1, {
      // Runs when the database is new here. Other stores or indexes need a higher version number
      // in the call above.
      upgrade(created) {
        const stores = created.objectStoreNames;
        if (!stores.contains("cache")) {
          const cache = created.createObjectStore("cache", { keyPath: "key" });
          cache.createIndex("expiry", "expiry");
          cache.createIndex("version", "version");
        }
        if (!stores.contains("metrics")) created.createObjectStore("metrics", { keyPath: "key" });
      },
      // The browser closes it when the author clears the page's data.
      terminated: () => {
        // Otherwise later calls would go on using the closed connection.
        this.#opening = undefined;
      },
    });
    // Counters that can't be read don't keep the cache from opening.
    try {
      const stored = await database.get("metrics", "metrics");
      if (stored) {
        const { key: _, ...metrics } = stored;
        this.#metrics = metrics;
      }
    } catch (error) {
      console.error("Failed to load metrics:", error);
    }
    console.info("Cache service initialized successfully");
    return database;
  }

  async #put(
    database: IDBPDatabase<CacheSchema>,
    key: string,
    data: unknown,
    { ttl, version }: CacheOptions,
  ) {
    const now = Date.now();
    // A `ttl` of 300 gives an expiry 300,000 milliseconds after `now`.
    const entry = {
      key,
      data,
      expiry: now + ttl * 1000,
      ...(version !== undefined && { version }),
      createdAt: now,
      lastAccessed: now,
    };
    // Throws for data that JSON can't express, such as a circular structure, before anything is
    // stored.
    const size = JSON.stringify(entry).length;
    await database.put("cache", { ...entry, size });
    this.#storeMetrics({ ...this.#metrics, totalSize: this.#metrics.totalSize + size });
  }

  /**
   * The copy can differ from what was given: JSON leaves out functions and turns dates into
   * strings.
   */
  async #putPlainCopy(
    database: IDBPDatabase<CacheSchema>,
    key: string,
    data: unknown,
    options: CacheOptions,
    refusal: DOMException,
  ) {
    console.warn(
      `[CacheService] DataCloneError encountered for key "${key}". Attempting to sanitize data...`,
      refusal,
    );
    try {
      await this.#put(database, key, JSON.parse(JSON.stringify(data)), options);
      console.info(`[CacheService] Successfully saved sanitized data for key "${key}".`);
    } catch (error) {
      console.error(`[CacheService] Failed to sanitize and save data for key "${key}":`, error);
    }
  }

  async #change(
    failure: string,
    change: (database: IDBPDatabase<CacheSchema>) => Promise<unknown>,
  ) {
    const database = await this.#open();
    try {
      if (database) await change(database);
    } catch (error) {
      console.error(failure, error);
    }
  }

  #count(hit: CacheEntry | undefined) {
    const { totalRequests, cacheHits, cacheMisses, totalSize } = this.#metrics;
    const hits = cacheHits + (hit ? 1 : 0);
    this.#storeMetrics({
      ...this.#metrics,
      totalRequests: totalRequests + 1,
      cacheHits: hits,
      cacheMisses: cacheMisses + (hit ? 0 : 1),
      hitRate: hits / (totalRequests + 1),
      totalSize: totalSize + (hit?.size ?? 0),
    });
  }

  /** Nobody waits for this. */
  async #storeMetrics(metrics: CacheMetrics) {
    // Set before the first wait, so that the next count builds on this one even while the database
    // is busy.
    this.#metrics = metrics;
    try {
      const database = await this.#open();
      await database?.put("metrics", { key: "metrics", ...metrics });
    } catch (error) {
      console.error("Failed to update metrics:", error);
    }
  }
}

export const cacheService = new CacheService();

const reportGet = (error: unknown) => console.error("Cache get error:", error);
