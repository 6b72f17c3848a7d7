/*
 * Builds the application's menu from templates, keeps one menu as the current one, and runs the
 * item that is chosen in the window. A template becomes a tree of items with numbers of their own;
 * `draw` turns that tree into plain data, which is pushed to the window or handed over when the
 * window asks for it. The window names a choice by its number, which is looked up in the current
 * menu. Setting `checked` or `enabled` on an item sends the whole menu again.
 */
import type { MenuItemConstructorOptions } from "electron";
import { app } from "./app";
import { BrowserWindow } from "./BrowserWindow";
import { requestHandlers } from "./requestHandlers";
import type { DrawnItem } from "./windowMessages";

type Role = NonNullable<MenuItemConstructorOptions["role"]>;

interface RoleMeaning {
  label: string;
  accelerator: string;
  /** The browser serves the keys of these by itself. */
  isBrowserKey?: boolean;
  run(window: BrowserWindow): void;
}

/** The standard items that the application's menu has. */
const ROLES: Partial<Record<Role, RoleMeaning>> = {
  quit: { label: "Quit", accelerator: "CommandOrControl+Q", run: () => app.quit() },
  cut: editRole("Cut", "CommandOrControl+X", "cut"),
  copy: editRole("Copy", "CommandOrControl+C", "copy"),
  paste: editRole("Paste", "CommandOrControl+V", "paste"),
  resetZoom: zoomRole("Actual Size", "CommandOrControl+0", 0),
  zoomIn: zoomRole("Zoom In", "CommandOrControl+=", 1),
  zoomOut: zoomRole("Zoom Out", "CommandOrControl+-", -1),
  togglefullscreen: {
    label: "Toggle Full Screen",
    accelerator: "F11",
    run: (window) => window.toggleFullScreen(),
  },
};

let nextId = 1;
let applicationMenu: Menu | null = null;

class MenuItem {
  readonly id: string | undefined;
  readonly submenu: Menu | null;
  /**
   * Numbers run on across menus and are never given twice, so a late choice from a menu that has
   * been replaced finds no item rather than a wrong one.
   */
  readonly number = nextId++;
  readonly role: RoleMeaning | undefined;

  constructor(private readonly options: MenuItemConstructorOptions) {
    const { id, submenu, role } = options;
    this.id = id;
    this.submenu = Array.isArray(submenu) ? new Menu(submenu) : null;
    this.role = role && ROLES[role];
  }

  get checked(): boolean {
    return this.options.checked ?? false;
  }

  set checked(checked: boolean) {
    // `Menu` gives each item a shallow copy of its template entry, so this leaves the caller's
    // template as it was.
    this.options.checked = checked;
    drawMenu();
  }

  get enabled(): boolean {
    return this.options.enabled ?? true;
  }

  set enabled(enabled: boolean) {
    this.options.enabled = enabled;
    drawMenu();
  }

  /**
   * The check of `enabled` also covers a window that still shows an older drawing. A checkbox
   * flips before its `click` runs, so the handler reads the new state. A role takes the place of
   * `click`.
   */
  choose(triggeredByAccelerator: boolean): void {
    const [window] = BrowserWindow.getAllWindows();
    if (!window || !this.enabled) return;
    if (this.options.type === "checkbox") this.checked = !this.checked;
    if (this.role) this.role.run(window);
    // Window and event are what the shell reads of them.
    else this.options.click?.(this as never, window as never, { triggeredByAccelerator } as never);
  }

  draw(): DrawnItem {
    // What a role says wins over the template: { role: "quit", label: "Exit" } is drawn as "Quit"
    // with CommandOrControl+Q.
    const { type = "normal", label = "", accelerator, registerAccelerator = true } = this.options;
    return {
      id: this.number,
      type: this.submenu ? "submenu" : (type as DrawnItem["type"]),
      label: this.role?.label ?? label,
      accelerator: this.role?.accelerator ?? (accelerator ? String(accelerator) : null),
      listensToKeys: registerAccelerator && !this.role?.isBrowserKey,
      checked: this.checked,
      enabled: this.enabled,
      submenu: this.submenu?.draw() ?? [],
    };
  }
}

export class Menu {
  private readonly items: MenuItem[];

  constructor(template: readonly MenuItemConstructorOptions[]) {
    // Hidden entries, and those whose role is missing from ROLES, are dropped here for good: they
    // get no number, and no lookup finds them.
    this.items = template
      .filter(({ role, visible = true }) => visible && (!role || ROLES[role]))
      .map((options) => new MenuItem({ ...options }));
  }

  static buildFromTemplate(template: readonly MenuItemConstructorOptions[]): Menu {
    return new Menu(template);
  }

  static getApplicationMenu(): Menu | null {
    return applicationMenu;
  }

  static setApplicationMenu(menu: Menu | null): void {
    applicationMenu = menu;
    drawMenu();
  }

  getMenuItemById(id: string): MenuItem | null {
    return this.find((item) => item.id === id);
  }

  /**
   * Depth first: an item is tested before its submenu, and the first match ends the search.
   */
  find(matches: (item: MenuItem) => boolean): MenuItem | null {
    for (const item of this.items) {
      const found = matches(item) ? item : item.submenu?.find(matches);
      if (found) return found;
    }
    return null;
  }

  draw(): DrawnItem[] {
    return this.items.map((item) => item.draw());
  }
}

function drawMenu(): void {
  // Without a window nothing is sent; one that opens later can ask through the handler below.
  for (const window of BrowserWindow.getAllWindows())
    window.pushToFrame("frame:menu", applicationMenu?.draw() ?? []);
}

requestHandlers.set("frame:menu", () => applicationMenu?.draw() ?? []);
requestHandlers.set("frame:choose", (id: number, triggeredByAccelerator: boolean) =>
  applicationMenu?.find((item) => item.number === id)?.choose(triggeredByAccelerator),
);

function editRole(label: string, accelerator: string, command: "cut" | "copy" | "paste") {
  const run = (window: BrowserWindow) => window.webContents.edit(command);
  return { label, accelerator, isBrowserKey: true, run };
}

/** `direction` 0 goes back to the normal size. */
function zoomRole(label: string, accelerator: string, direction: -1 | 0 | 1): RoleMeaning {
  return { label, accelerator, run: (window) => window.pushToFrame("frame:zoom", direction) };
}
