/*
 * Draws a picker for files and folders and answers the runtime's "frame:ask" with it. Each
 * question gets its own dialog, which starts from the listing sent along and gets further ones
 * through "frame:browse". Opened folders and submitted names both take that way, so the other side
 * decides whether a text means a folder, a file or a fault. The dialog answers once, over
 * "frame:answer", with a path or with null.
 */
import type { Choice, FileQuestion, FolderListing } from "../windowMessages";
import { makeElement } from "./makeElement";
import { ipcRenderer } from "./pageElectron";

/** Asks for files and folders where the desktop has no dialog of its own for that. */
export function showFileDialogs(onClose: () => void): void {
  ipcRenderer.on("frame:ask", (_event, id: number, question: FileQuestion, start: FolderListing) =>
    new FileDialog(id, question, onClose).show(start),
  );
}

class FileDialog {
  /**
   * The folder on show, null until `show` opens the first one. `read` sends it along with each
   * name.
   */
  private listing: FolderListing | null = null;
  /** An existing file that the author has been asked about. */
  private agreedPath: string | null = null;

  private readonly place = makeElement("output", {});
  private readonly up = makeElement(
    "button",
    { type: "button", onclick: () => this.goTo(this.listing?.parent ?? "") },
    "Up",
  );
  private readonly list = makeElement("div", {
    role: "listbox",
    "aria-label": "Files",
    onkeydown: (event) => this.moveInList(event as KeyboardEvent),
  });
  private readonly name = makeElement("input", {
    "aria-label": "Name",
    spellcheck: "false",
    autocomplete: "off",
    // Typing withdraws an agreement to replace, since that was given for another name.
    oninput: () => this.say(""),
  });
  private readonly notice = makeElement("p", { role: "alert" });
  private readonly submit: HTMLButtonElement;
  private readonly element: HTMLDialogElement;

  constructor(
    private readonly id: number,
    private readonly question: FileQuestion,
    private readonly onClose: () => void,
  ) {
    this.submit = makeElement("button", { class: "next" }, question.buttonLabel);
    this.element = makeElement(
      "dialog",
      { "aria-label": question.title, onclose: () => this.end(null) },
      makeElement(
        "form",
        {
          onsubmit: (event) => {
            // Otherwise the browser would submit the form and load the frame's document anew.
            event.preventDefault();
            this.take(this.name.value);
          },
        },
        makeElement("h2", {}, question.title),
        makeElement("header", {}, this.up, this.place),
        this.list,
        makeElement("label", {}, question.kind === "folder" ? "Folder" : "Name", this.name),
        this.notice,
        makeElement(
          "footer",
          {},
          makeElement("button", { type: "button", onclick: () => this.element.close() }, "Cancel"),
          this.submit,
        ),
      ),
    );
  }

  show(start: FolderListing): void {
    document.body.append(this.element);
    this.open(start);
    this.name.value = this.question.name;
    this.element.showModal();
    this.name.focus();
    // The ending stays when the author types another name.
    const ending = this.name.value.lastIndexOf(".");
    // "notes.txt" has its last dot at 5, so "notes" is selected. A dot at 0, as in ".notes", or
    // none at all selects the whole name.
    this.name.setSelectionRange(0, ending > 0 ? ending : this.name.value.length);
  }

  private open(listing: FolderListing): void {
    this.listing = listing;
    this.place.textContent = listing.folder;
    this.up.disabled = listing.parent === null;
    // Asked before the rows are replaced: a removed button loses the focus, and the keyboard user
    // would have to find the list again.
    const hadFocus = this.list.contains(document.activeElement);
    this.list.replaceChildren(
      ...listing.entries.map(({ name, path, isFolder }, index) =>
        makeElement(
          "button",
          {
            type: "button",
            role: "option",
            class: isFolder ? "folder" : "file",
            // Tab leads into the list, and the arrow keys through it.
            tabindex: index === 0 ? 0 : -1,
            onclick: (event) => {
              if (isFolder) this.goTo(path);
              // A click that comes from a key has no count.
              else if ((event as MouseEvent).detail === 0) this.take(name);
              else this.pick(name);
            },
            // The two clicks before this event have only put the name into the field.
            ondblclick: () => {
              if (!isFolder) this.take(name);
            },
          },
          name,
        ),
      ),
    );
    this.list.scrollTop = 0;
    if (hadFocus) (this.rows()[0] ?? this.up).focus();
    this.say("");
  }

  private rows = () => [...this.list.querySelectorAll("button")];

  /**
   * Other keys find no place and keep their usual effect. Past either end there is no row: with
   * three rows, ArrowDown on the last gives 3 and ArrowUp on the first gives -1, and the focus
   * stays where it is.
   */
  private moveInList(event: KeyboardEvent): void {
    const rows = this.rows();
    const index = rows.indexOf(event.target as HTMLButtonElement);
    const places = { ArrowDown: index + 1, ArrowUp: index - 1, Home: 0, End: rows.length - 1 };
    const next = places[event.key as keyof typeof places];
    if (next === undefined) return;
    event.preventDefault();
    rows[next]?.focus();
  }

  /**
   * Setting the value from code fires no input event, so an agreement to replace has to be
   * withdrawn here as well.
   */
  private pick(name: string): void {
    this.name.value = name;
    this.say("");
  }

  private async goTo(path: string): Promise<void> {
    const choice = await this.read(path);
    if (choice.type === "folder") this.open(choice.listing);
    else if (choice.type === "fault") this.say(choice.message);
  }

  /**
   * What a text leads to depends on the question. A folder is the answer when a folder was asked
   * for, and is otherwise opened with an empty name field. A file is the answer too, except when
   * saving over an existing one: the first attempt only asks, and the second ends the dialog if it
   * still leads to the same path.
   */
  private async take(text: string): Promise<void> {
    const choice = await this.read(text);
    switch (choice.type) {
      case "fault":
        return this.say(choice.message);
      case "folder":
        if (this.question.kind === "folder") return this.end(choice.listing.folder);
        this.name.value = "";
        return this.open(choice.listing);
      case "file":
        if (this.question.kind !== "save" || !choice.exists || this.agreedPath === choice.path)
          return this.end(choice.path);
        // This comes first because `say` forgets the agreed path and resets the button's label.
        this.say("There is a file of this name already. Replace it?");
        this.agreedPath = choice.path;
        this.submit.textContent = "Replace";
    }
  }

  private read(text: string): Promise<Choice> {
    const folder = this.listing?.folder ?? "";
    return ipcRenderer.invoke("frame:browse", this.id, folder, text) as Promise<Choice>;
  }

  private say(message: string): void {
    this.notice.textContent = message;
    this.agreedPath = null;
    this.submit.textContent = this.question.buttonLabel;
  }

  /**
   * Cancel and Escape get here through the close event, an answer through `take`. If the author
   * cancels while `take` still waits for the runtime, its late result finds the element gone and
   * is dropped, so the question isn't answered twice.
   */
  private end(path: string | null): void {
    if (!this.element.isConnected) return;
    this.element.remove();
    this.onClose();
    ipcRenderer.invoke("frame:answer", this.id, path);
  }
}
