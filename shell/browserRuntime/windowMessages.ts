// Between the runtime and the scripts that it runs in its window.

/** The runtime's answer to a request, or something it says unasked. */
export type ToWindow =
  | { type: "answer"; id: number; value: unknown }
  | { type: "failure"; id: number; message: string }
  | { type: "push"; channel: string; args: unknown[] };

export interface FromWindow {
  id: number;
  channel: string;
  args: unknown[];
}

/** A drawn menu item. The runtime knows by `id` what it does. */
export interface DrawnItem {
  id: number;
  type: "normal" | "checkbox" | "radio" | "separator" | "submenu";
  label: string;
  accelerator: string | null;
  /** Of an item whose keys the browser itself serves, the accelerator is only shown. */
  listensToKeys: boolean;
  checked: boolean;
  enabled: boolean;
  submenu: DrawnItem[];
}

/** A question with a button for each answer. The ids are places among the buttons. */
export interface Message {
  message: string;
  detail: string;
  buttons: string[];
  defaultId: number;
  /** The answer of who closes the question. */
  cancelId: number;
}

export interface FileQuestion {
  kind: "open" | "save" | "folder";
  title: string;
  buttonLabel: string;
  /** Where the dialog starts. */
  folder: string;
  name: string;
  /** Lower case, without the dot. "*" stands for all files. */
  extensions: string[];
}

export interface FolderListing {
  folder: string;
  /** Null at the top. */
  parent: string | null;
  entries: { name: string; isFolder: boolean; path: string }[];
}

/** What the text that an author typed or picked in a file dialog stands for. */
export type Choice =
  | { type: "folder"; listing: FolderListing }
  | { type: "file"; path: string; exists: boolean }
  | { type: "fault"; message: string };
