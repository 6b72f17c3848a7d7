import { needsPreserving } from "../write/serializeRunContent";

/** An element around a text: its start, with its properties, and its end. */
export type Frame = Readonly<{
  open: string;
  close: string;
  /** The element in the file, or whatever else tells it from others that begin alike. */
  owner: object;
  /** What it is in the model. */
  kind?: "control" | "link" | "change" | "run";
  /** What stood in a text element; "" in a new one. */
  characters?: string;
}>;

/** A text that is written from left to right. Elements that two neighbours share stay open between them. */
export class NestedText {
  readonly #written: string[] = [];
  readonly #open: { frame: Frame; place: number }[] = [];

  /** The elements that the last text stands in. */
  get frames(): readonly Frame[] {
    return this.#open.map(({ frame }) => frame);
  }

  write(text: string, frames: readonly Frame[]) {
    const isOpen = (frame: Frame, index: number) => {
      const open = this.#open[index]?.frame;
      return open?.owner === frame.owner && open.open === frame.open;
    };
    const firstNew = frames.findIndex((frame, index) => !isOpen(frame, index));
    const shared = firstNew < 0 ? frames.length : firstNew;
    this.#close(shared);
    for (const frame of frames.slice(shared)) {
      this.#open.push({ frame, place: this.#written.push(frame.open) - 1 });
    }
    this.#written.push(text);
  }

  end(): string {
    this.#close(0);
    return this.#written.join("");
  }

  #close(depth: number) {
    for (const { frame, place } of this.#open.splice(depth).reverse()) {
      const { characters, open, close } = frame;
      const written = characters === undefined ? "" : this.#written.slice(place + 1).join("");
      if (written !== characters && needsPreserving(written)) {
        this.#written[place] = open.replace(SPACE_ATTRIBUTE, PRESERVE);
      }
      this.#written.push(close);
    }
  }
}

/** Where a start tag says what becomes of white space or, if it does not, could say so. */
const SPACE_ATTRIBUTE = /\sxml:space\s*=\s*(?:"[^"]*"|'[^']*')|(?=>$)/;
const PRESERVE = ' xml:space="preserve"';
