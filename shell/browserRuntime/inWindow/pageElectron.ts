/*
 * Offers the page the parts of "electron" that its bridge needs, on top of a few functions on
 * `window`. A request waits under its id until `quilletReceive` brings the answer or the error for
 * it, while a push goes to the listeners of its channel. Bytes travel beside the messages:
 * outgoing ones are kept as blobs until the runtime takes them, incoming ones are fetched by path.
 */
import { packMessage, unpackMessage } from "../packMessage";
import type { FromWindow, ToWindow } from "../windowMessages";

// What the bridge script finds as "electron" in the window's page.

declare global {
  interface Window {
    /** The way to the runtime. */
    quilletRequest(message: string): void;
    quilletReceive(message: string): void;
    /** Gives the runtime the bytes of a message. */
    quilletTakeBlob(place: string): Blob | undefined;
  }
}

type Listener = (event: object, ...args: never[]) => void;

const listeners = new Map<string, Set<Listener>>();
const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
let nextId = 1;

export const contextBridge = {
  exposeInMainWorld(name: string, value: unknown): void {
    // A property defined this way can be neither overwritten nor deleted by the page's scripts.
    Object.defineProperty(window, name, { value, enumerable: true });
  },
};

export const webFrame = {
  executeJavaScript: async (script: string) => new Function(script)(),
};

export const ipcRenderer = {
  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const request: FromWindow = { id: nextId++, channel, args };
      // Entered before the message leaves, so that the answer finds it.
      waiting.set(request.id, { resolve, reject });
      window.quilletRequest(packMessage(request, keepForRuntime));
    });
  },

  on(channel: string, listener: Listener): void {
    listeners.set(channel, (listeners.get(channel) ?? new Set()).add(listener));
  },

  removeListener(channel: string, listener: Listener): void {
    listeners.get(channel)?.delete(listener);
  },
};

window.quilletReceive = async (text) => {
  const message = (await unpackMessage(text, fetchBytes)) as ToWindow;
  if (message.type === "push") {
    // Goes over a copy: a listener added during a push first hears the next one.
    for (const listener of [...(listeners.get(message.channel) ?? [])])
      listener({}, ...(message.args as never[]));
    return;
  }
  // Matched by id, so answers may come in any order; one with an unknown id has no effect.
  const request = waiting.get(message.id);
  waiting.delete(message.id);
  if (message.type === "answer") request?.resolve(message.value);
  else request?.reject(new Error(message.message));
};

async function fetchBytes(path: string): Promise<Uint8Array> {
  return new Uint8Array(await (await fetch(path)).arrayBuffer());
}

const blobs = new Map<string, Blob>();
let nextBlob = 1;

function keepForRuntime(bytes: Uint8Array): string {
  const place = String(nextBlob++);
  blobs.set(place, new Blob([bytes as Uint8Array<ArrayBuffer>]));
  return place;
}

window.quilletTakeBlob = (place) => {
  // Each blob can be taken once. Keeping it longer would hold its bytes in memory.
  const blob = blobs.get(place);
  blobs.delete(place);
  return blob;
};
