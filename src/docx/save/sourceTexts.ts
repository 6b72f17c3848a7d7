import type { Run } from "../../model/paragraph";
import { recordAsRead } from "../../model/source";
import { onlyChildText } from "../write/elementParts";
import { MergedRun, type RunPart } from "../write/MergedRun";
import type { Original } from "../write/original";
import { toPlainText } from "../write/serializeParagraph";
import { addPlainColors } from "../write/serializeTextFormatting";
import { carryEditOver } from "./carryEditOver";
import { isRun, recordsIn } from "./records";

/**
 * The texts of the records in those blocks that the author has changed. What is new gets the order that
 * the file format wants.
 */
export class SourceTexts implements Original {
  readonly textOfBlock: Original["textOfBlock"];
  readonly #texts = new Map<object, string>();
  readonly #mergedRuns = new Map<Run, MergedRun | null>();
  /** Those whose text is written with all that stands in it. */
  readonly #claimed = new Set<Run>();
  /** Most formatting occurs again and again. */
  readonly #edited = new Map<string, string>();

  constructor(textOfBlock: Original["textOfBlock"] = () => undefined) {
    this.textOfBlock = textOfBlock;
  }

  add(record: object, text: string) {
    this.#texts.set(record, text);
  }

  textOf(record: object): string | undefined {
    const text = this.#texts.get(record);
    return text === undefined ? undefined : toPlainText(text);
  }

  /**
   * Says that the texts of some records are written with all that stands in them. False when some of
   * that is written already, with a piece that the author cut off.
   */
  claim(records: readonly object[]): boolean {
    const runs = [...recordsIn(records)].filter(isRun);
    if (runs.some((run) => this.#claimed.has(run) || this.#mergedRuns.has(run))) return false;
    for (const run of runs) this.#claimed.add(run);
    return true;
  }

  partsOf(run: Run): readonly RunPart[] {
    const before = recordAsRead(run);
    const merged = before === run ? null : this.#findMerged(before);
    const parts = merged?.cut(run) ?? [{ run, behind: "" }];
    return this.#claimed.has(before) ? parts.map((part) => ({ ...part, behind: "" })) : parts;
  }

  keep<Owner extends object>(owner: Owner, name: string, write: (owner: Owner) => string): string {
    const before = recordAsRead(owner);
    const text = this.#texts.get(before);
    const source = text === undefined ? undefined : onlyChildText(text, name);
    return source === undefined
      ? this.#edit(name, "", "", write(owner))
      : this.#edit(name, source, write(before), write(owner));
  }

  #findMerged(run: Run): MergedRun | null {
    const known = this.#mergedRuns.get(run);
    if (known !== undefined) return known;
    const text = this.textOf(run);
    const merged = text === undefined ? null : MergedRun.read(run, text);
    for (const part of merged?.parts ?? []) this.add(part.run, part.text);
    this.#mergedRuns.set(run, merged);
    return merged;
  }

  #edit(...edit: Parameters<typeof carryEditOver>): string {
    const key = edit.join("\0");
    const edited = this.#edited.get(key) ?? addPlainColors(carryEditOver(...edit));
    this.#edited.set(key, edited);
    return edited;
  }
}
