/*
 * Draws the application's menu as buttons and lists, and serves its mouse and arrow keys. Which
 * menu is open is recorded only in the `aria-expanded` of the titles: opening, folding and the
 * tests for it all go through that attribute. Each call of `show` builds the elements anew, and a
 * chosen item closes the menu before its number goes to `actions.choose`. Moving by key relies on
 * the nesting that `drawMenu` and `drawItem` give the elements.
 */
import type { DrawnItem } from "../windowMessages";
import { makeElement } from "./makeElement";
import { showKeys } from "./menuKeys";

const ROLES = { checkbox: "menuitemcheckbox", radio: "menuitemradio" } as const;

interface MenuBarActions {
  choose(id: number): void;
  /** To the page, when the menu is done with its keys. */
  giveFocusBack(): void;
}

/** The application menu, drawn above the page. While it is open, the keys belong to it. */
export class MenuBar {
  readonly element = makeElement("nav", {
    role: "menubar",
    // A press of the mouse must not move the focus by itself; `open` sets it where it belongs.
    onmousedown: (event) => event.preventDefault(),
    onkeydown: (event) => this.moveByKey(event as KeyboardEvent),
  });

  private menus: DrawnItem[] = [];

  constructor(private readonly actions: MenuBarActions) {}

  show(menus: DrawnItem[]): void {
    this.menus = menus;
    // The titles are about to be replaced, so the open one is remembered by its place. If none is
    // open the index is -1, which finds no title below, and the new bar stays folded.
    const openIndex = this.titles().findIndex(isOpen);
    this.element.replaceChildren(...menus.map((menu) => this.drawMenu(menu)));
    // Tab leads to the first one, and the arrow keys to the others.
    for (const title of this.titles().slice(1)) title.tabIndex = -1;
    const opened = this.titles()[openIndex];
    if (opened) this.open(opened);
  }

  /** All items that can be chosen. */
  items(): DrawnItem[] {
    // A submenu is listed before its own items and then filtered out by its type. Disabled items
    // stay in.
    const flatten = (items: DrawnItem[]): DrawnItem[] =>
      items.flatMap((item) => [item, ...flatten(item.submenu)]);
    return flatten(this.menus).filter(({ type }) => type !== "submenu" && type !== "separator");
  }

  focus(): void {
    this.titles()[0]?.focus();
  }

  /** Open, or ready for arrow keys. */
  hasAttention(): boolean {
    return this.isOpen() || this.element.contains(document.activeElement);
  }

  private isOpen(): boolean {
    return this.titles().some(isOpen);
  }

  close(): void {
    // Read before folding. Focus goes back only if the menu had it, so closing does not pull it
    // away from another place.
    const hadFocus = this.element.contains(document.activeElement);
    this.fold();
    if (hadFocus) this.actions.giveFocusBack();
  }

  private fold(): void {
    for (const title of this.titles()) title.ariaExpanded = "false";
  }

  private drawMenu(menu: DrawnItem): HTMLElement {
    const title = makeElement(
      "button",
      {
        role: "menuitem",
        "aria-haspopup": "menu",
        "aria-expanded": "false",
        onclick: () => (isOpen(title) ? this.close() : this.open(title)),
        // Once a menu is open, the others open under the pointer.
        onpointerenter: () => {
          if (this.isOpen()) this.open(title);
        },
      },
      menu.label,
    );
    return makeElement("div", {}, title, this.drawItems(menu));
  }

  private drawItems({ label, submenu }: DrawnItem): HTMLElement {
    return makeElement(
      "div",
      { role: "menu", "aria-label": label },
      ...submenu.map((item) => this.drawItem(item)),
    );
  }

  private drawItem(item: DrawnItem): HTMLElement {
    if (item.type === "separator") return makeElement("hr", {});
    const isChoice = item.type === "checkbox" || item.type === "radio";
    const row = makeElement(
      "button",
      {
        role: isChoice ? ROLES[item.type as keyof typeof ROLES] : "menuitem",
        "aria-checked": isChoice && String(item.checked),
        "aria-haspopup": item.type === "submenu" && "menu",
        disabled: !item.enabled,
        onclick: () => {
          if (item.type === "submenu") return;
          // Closing comes first so that the focus has left the menu when the command runs: cut,
          // copy and paste act on whatever has the focus.
          this.close();
          this.actions.choose(item.id);
        },
      },
      makeElement("span", {}, item.label),
      makeElement("kbd", {}, item.accelerator ? showKeys(item.accelerator) : ""),
    );
    // A row and its submenu share a wrapper, with the list right behind the row. `moveByKey` finds
    // one from the other by this order, and `rowsOf` looks inside the wrapper for the row.
    return item.type === "submenu" ? makeElement("div", {}, row, this.drawItems(item)) : row;
  }

  private open(title: HTMLElement): void {
    // Folding the others first keeps at most one menu open.
    this.fold();
    title.ariaExpanded = "true";
    title.focus();
  }

  private moveByKey(event: KeyboardEvent): void {
    const target = event.target as HTMLElement;
    // Null when the focus is on a title, since the bar itself has the role "menubar".
    const list = target.closest<HTMLElement>("[role=menu]");
    const submenu = list && target.nextElementSibling?.closest("[role=menu] [role=menu]");
    // The row that leads to a nested list. In a list directly under a title there is none, and
    // ArrowLeft goes to the menu beside it.
    const owner = list?.parentElement?.closest("[role=menu]") && list.previousElementSibling;
    switch (event.key) {
      case "ArrowDown":
      case "ArrowUp":
        // A title is not among the rows of its own menu, so `step` then picks the first row for
        // ArrowDown and the last for ArrowUp.
        if (!list) this.open(target);
        step(
          rowsOf(list ?? target.nextElementSibling),
          target,
          event.key === "ArrowDown" ? 1 : -1,
        )?.focus();
        break;
      case "ArrowRight":
        if (submenu) rowsOf(submenu)[0]?.focus();
        else this.openBeside(target, 1);
        break;
      case "ArrowLeft":
        if (owner instanceof HTMLElement) owner.focus();
        else this.openBeside(target, -1);
        break;
      default:
        // Leaves before `preventDefault`, so Tab, Enter and the rest keep their usual effect.
        return;
    }
    event.preventDefault();
  }

  private openBeside(target: HTMLElement, direction: 1 | -1): void {
    const titles = this.titles();
    // A title's wrapper also holds its lists, so this works from a row at any depth.
    const current = titles.find((title) => title.parentElement?.contains(target));
    const next = current && step(titles, current, direction);
    if (next) this.open(next);
  }

  private titles(): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>(":scope > div > button")];
  }
}

const isOpen = (title: HTMLElement) => title.ariaExpanded === "true";

/**
 * The second selector catches rows that have a submenu, which sit in a wrapper; rows deeper down
 * are left out. Disabled rows are skipped, so the arrows pass over them.
 */
function rowsOf(menu: Element | null): HTMLElement[] {
  return [
    ...(menu?.querySelectorAll<HTMLElement>(
      ":scope > button:enabled, :scope > div > button:enabled",
    ) ?? []),
  ];
}

/** The element after `current`, or before it; behind the last one comes the first. */
function step(elements: HTMLElement[], current: HTMLElement, direction: 1 | -1) {
  const index = elements.indexOf(current);
  if (index < 0) return elements.at(direction === 1 ? 0 : -1);
  // Adding the length keeps the remainder from being negative: of three elements, a step back from
  // 0 gives (0 - 1 + 3) % 3 = 2, and a step on from 2 gives 0.
  return elements[(index + direction + elements.length) % elements.length];
}
