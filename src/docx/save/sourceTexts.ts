import type { Original } from "../write/original";
import { addPlainColors } from "../write/serializeTextFormatting";
import { carryEditOver } from "./carryEditOver";

/** Writes properties into a file, as its format wants them. */
export class SourceTexts implements Original {
  /** Most formatting occurs again and again. */
  readonly #edited = new Map<string, string>();

  inOrder(name: string, text: string): string {
    return this.edit(name, "", "", text);
  }

  /** See `carryEditOver`. */
  edit(...edit: Parameters<typeof carryEditOver>): string {
    const [, source, before, after] = edit;
    if (before === after) return source;
    const key = edit.join("\0");
    const edited = this.#edited.get(key) ?? addPlainColors(carryEditOver(...edit));
    this.#edited.set(key, edited);
    return edited;
  }
}
