import { recordAsRead } from "../../model/source";
import { onlyChildText } from "../write/elementParts";
import type { Original } from "../write/original";
import { addPlainColors } from "../write/serializeTextFormatting";
import { carryEditOver } from "./carryEditOver";

/**
 * The texts of the records in those blocks that the author has changed. What is new gets the order that
 * the file format wants.
 */
export class SourceTexts implements Original {
  readonly textOfBlock: Original["textOfBlock"];
  readonly #texts = new Map<object, string>();
  /** Most formatting occurs again and again. */
  readonly #edited = new Map<string, string>();

  constructor(textOfBlock: Original["textOfBlock"] = () => undefined) {
    this.textOfBlock = textOfBlock;
  }

  add(record: object, text: string) {
    this.#texts.set(record, text);
  }

  keep<Owner extends object>(owner: Owner, name: string, write: (owner: Owner) => string): string {
    const before = recordAsRead(owner);
    const text = this.#texts.get(before);
    const source = text === undefined ? undefined : onlyChildText(text, name);
    return source === undefined
      ? this.edit(name, "", "", write(owner))
      : this.edit(name, source, write(before), write(owner));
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
