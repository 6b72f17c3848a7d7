/**
 * Runs the stages of reading a document, reporting progress around each one and recording how long
 * it took. The messages and percentages stand in `STAGES` and never fall in the order listed, so
 * progress moves forward only if callers keep to that order. `run` does a stage, `runIf` may
 * report it as skipped instead, and `finish` must come last, since it reports completion and draws
 * on the timings collected before it.
 */
type Report = readonly [text: string, percent: number];

/**
 * `satisfies` checks the shape yet keeps the exact type of each entry, from which `SkippableStage`
 * learns which stages have a `skipped` report. A plain type annotation would lose that.
 */
const STAGES = {
  unzip: { before: ["Extracting DOCX...", 0], after: ["Extracted DOCX", 10] },
  relationships: { before: ["Parsing relationships...", 10], after: ["Parsed relationships", 15] },
  theme: { before: ["Parsing theme...", 15], after: ["Parsed theme", 20] },
  styles: { before: ["Parsing styles...", 20], after: ["Parsed styles", 30] },
  numbering: { before: ["Parsing numbering...", 30], after: ["Parsed numbering", 35] },
  media: { before: ["Processing media files...", 35], after: ["Processed media", 40] },
  documentBody: { before: ["Parsing document body...", 40], after: ["Parsed document body", 55] },
  headersFooters: {
    before: ["Parsing headers/footers...", 55],
    after: ["Parsed headers/footers", 65],
    skipped: ["Skipping headers/footers", 65],
  },
  footnotesEndnotes: {
    before: ["Parsing footnotes/endnotes...", 65],
    after: ["Parsed footnotes/endnotes", 75],
    skipped: ["Skipping footnotes/endnotes", 75],
  },
  comments: { before: ["Parsing comments...", 75] },
  variables: {
    before: ["Detecting template variables...", 75],
    after: ["Detected variables", 80],
    skipped: ["Skipping variable detection", 80],
  },
  fonts: {
    before: ["Loading fonts...", 80],
    after: ["Loaded fonts", 95],
    skipped: ["Skipping font loading", 95],
  },
} satisfies Record<string, Readonly<{ before: Report; after?: Report; skipped?: Report }>>;

type StageName = keyof typeof STAGES;
/**
 * Maps a stage without a `skipped` report to `never`, which drops out of the union. `runIf`
 * therefore accepts "fonts" but not "styles".
 */
type SkippableStage = {
  [Name in StageName]: (typeof STAGES)[Name] extends { skipped: Report } ? Name : never;
}[StageName];

const SLOW_STAGE_MS = 1000;
const SLOW_READING_MS = 2000;
const NOTEWORTHY_STAGE_MS = 100;

/** Reports how far one reading has come, and logs what takes long. */
export class ReadingStages {
  readonly #onProgress: (stage: string, percent: number) => void;
  /**
   * The clock starts with the object, so the total includes time spent between stages.
   */
  readonly #start = performance.now();
  readonly #timings: [name: string, duration: number][] = [];

  constructor(onProgress: (stage: string, percent: number) => void) {
    this.#onProgress = onProgress;
  }

  async run<Result>(name: StageName, work: () => Result): Promise<Awaited<Result>> {
    // The wider type makes `after` optional, as "comments" has none.
    const { before, after }: { before: Report; after?: Report } = STAGES[name];
    this.#onProgress(...before);
    const start = performance.now();
    // Awaiting serves plain results and promises alike. If the work fails, the error passes to the
    // caller, and neither a timing nor the `after` report follows.
    const result = await work();
    const duration = performance.now() - start;
    this.#timings.push([name, duration]);
    if (duration > SLOW_STAGE_MS) console.warn(`[parseDocx] ${name} took ${inMs(duration)}`);
    if (after) this.#onProgress(...after);
    return result;
  }

  async runIf<Result>(
    isWanted: boolean,
    name: SkippableStage,
    work: () => Result,
  ): Promise<Awaited<Result> | undefined> {
    if (isWanted) return this.run(name, work);
    this.#onProgress(...STAGES[name].skipped);
    return undefined;
  }

  /** The last stage, which ends the reading. */
  finish<Result>(assemble: () => Result): Result {
    this.#onProgress("Assembling document...", 95);
    // Not awaited: a promise returned here would be reported as complete before it settles.
    const result = assemble();
    const total = performance.now() - this.#start;
    if (total > SLOW_READING_MS) this.#warnOfTotal(total);
    this.#onProgress("Complete", 100);
    return result;
  }

  #warnOfTotal(total: number) {
    // With a total of 2500 ms, styles at 1200 and fonts at 90, the line reads "Total: 2500ms
    // (styles: 1200ms)".
    const stages = this.#timings
      .filter(([, duration]) => duration > NOTEWORTHY_STAGE_MS)
      .map(([name, duration]) => `${name}: ${inMs(duration)}`);
    const details = stages.length > 0 ? ` (${stages.join(", ")})` : "";
    console.warn(`[parseDocx] Total: ${inMs(total)}${details}`);
  }
}

const inMs = (duration: number) => `${Math.round(duration)}ms`;
