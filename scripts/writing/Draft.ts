const PARAGRAPH_SIGNS = "¶①②③④⑤⑥⑦⑧⑨";

export interface Range {
  readonly start: number;
  readonly end: number;
}

/** What the book must be, drawn by `drawText`: an index in the text is a position in the book. */
export class Draft {
  /** Without a length it is the caret. Null when the author has lost sight of it. */
  selection: Range | null = null;

  constructor(public text: string) {}

  get caret(): number {
    return this.selected.start;
  }

  private get selected(): Range {
    if (!this.selection) throw new Error("There is no caret");
    return this.selection;
  }

  select(start: number, end = start): void {
    this.selection = { start, end };
  }

  /** Puts words in place of what is selected. */
  insert(words: string): void {
    const { start, end } = this.selected;
    this.text = this.text.slice(0, start) + words + this.text.slice(end);
    this.select(start + words.length);
  }

  eraseBefore(length: number): void {
    const { start, end } = this.selected;
    this.select(start - length, end);
    this.insert("");
  }

  /** Of the first and the last paragraph one is left: the last, if all of the first was selected. */
  eraseSelected(): void {
    const { start, end } = this.selected;
    const isFirstWhole = this.startOfParagraph(start) === start;
    const level = this.levelAt(isFirstWhole ? end : start);
    this.insert("");
    this.setLevel(level);
  }

  /** In an empty list item this ends the list. */
  startParagraph(): void {
    const start = this.startOfParagraph(this.caret);
    const isEmptyItem = this.levelAt(start) > 0 && this.text.charAt(start) === "\n";
    if (isEmptyItem) this.setLevel(0);
    else this.insert(`\n${this.text.charAt(start - 1)}`);
  }

  /** Whether paragraphs are selected with all their text: they are cut and pasted as such. */
  hasWholeParagraphs(): boolean {
    const { start, end } = this.selected;
    const isAtEdge = this.text.charAt(end) === "\n" || this.startOfParagraph(end) === end;
    return this.startOfParagraph(start) === start && isAtEdge;
  }

  startOfParagraph(pos: number): number {
    let start = pos;
    while (!PARAGRAPH_SIGNS.includes(this.text.charAt(start - 1))) start--;
    return start;
  }

  /** Of the list item there, from 1; 0 is outside of lists. */
  levelAt = (pos: number) =>
    PARAGRAPH_SIGNS.indexOf(this.text.charAt(this.startOfParagraph(pos) - 1));

  setLevel(level: number): void {
    const sign = this.startOfParagraph(this.caret) - 1;
    this.text =
      this.text.slice(0, sign) + PARAGRAPH_SIGNS.charAt(level) + this.text.slice(sign + 1);
  }

  isInTable(pos: number): boolean {
    const before = this.text.slice(0, pos);
    return before.split("╔").length > before.split("╝").length;
  }

  /** A content control, which new paragraphs would divide. */
  isInControl = (pos: number) =>
    this.text.lastIndexOf("⟦", pos - 1) > this.text.lastIndexOf("⟧", pos - 1);

  /** Past the tables within this cell. In the table's last cell Tab puts a tab. */
  goToNextCell(): void {
    let end = this.caret;
    for (let depth = 1; depth > 0; end++) {
      if (this.text.charAt(end) === "│") depth++;
      if (this.text.charAt(end) === "¦") depth--;
    }
    const next = /^(?:┤├)?│[^¶①-⑨]*./.exec(this.text.slice(end));
    if (next) this.select(end + next[0].length);
    else if (this.levelAt(this.caret) > 0) this.setLevel(this.levelAt(this.caret) + 1);
    else this.insert("→");
  }
}
