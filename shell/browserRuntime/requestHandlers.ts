type RequestHandler = (...args: never[]) => unknown;

/** What the scripts in the window may ask for, by channel. Those of the frame begin with "frame:". */
export const requestHandlers = new Map<string, RequestHandler>();

export const ipcMain = {
  handle(channel: string, handler: (event: object, ...args: unknown[]) => unknown): void {
    requestHandlers.set(channel, (...args) => handler({}, ...args));
  },
};
